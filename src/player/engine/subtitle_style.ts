import type { DefaultVideoFit } from '../../core/settings/setting_choices.ts';
import type { LayoutSize } from '../../orvy_design/layout/view_size.ts';
import type { MediaEngine } from '../../platform/media/media_engine.ts';
import type { MediaVideo } from '../../platform/media/media_state.ts';

/** The engine reckons sizes for a picture of this height. */
const ENGINE_HEIGHT = 720;

/** In logical pixels of the screen, whatever the size of the picture. */
const SIZES = {
  'sub-font-size': 32,
  'sub-margin-x': 16,
  'sub-margin-y': 24,
  'sub-shadow-offset': 4,
};
/** Of the picture's height, as the engine has it by itself. */
const LOWEST_PERCENT = 100;
const LOOK = {
  'sub-color': '#FFFFFF',
  'sub-back-color': '#AB000000',
  'sub-border-size': '0',
  // Where the engine knows it, the background needs it.
  'sub-border-style': 'background-box',
};

/** White on a dark ground. Holds for all openings of the engine. */
export async function styleSubtitles(engine: MediaEngine, height: number): Promise<void> {
  const scale = ENGINE_HEIGHT / height;
  const sizes = Object.entries(SIZES).map(([name, size]) => [name, `${Math.round(size * scale)}`]);
  const changes = [...Object.entries(LOOK), ...sizes].map(([name = '', value = '']) =>
    engine.setProperty(name, value),
  );
  // Versions of the engine differ in what they know; the rest still helps.
  await Promise.allSettled(changes);
}

/** Keeps the last line that high in the picture, until the answer is called. */
export function liftSubtitles(engine: MediaEngine, percent: number): () => void {
  placeSubtitles(engine, percent);
  return () => placeSubtitles(engine, LOWEST_PERCENT);
}

function placeSubtitles(engine: MediaEngine, percent: number): void {
  // An engine that is gone shows none.
  engine.setProperty('sub-pos', `${percent}`).catch(() => undefined);
}

/** How high a picture is drawn in a view. */
export function pictureHeight(
  { width, height }: LayoutSize,
  video: MediaVideo | undefined,
  fit: DefaultVideoFit,
): number {
  if (!video || fit !== 'fit') return height;
  return Math.min(height, (width * video.height) / video.width);
}
