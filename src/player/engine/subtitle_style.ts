import type { DefaultVideoFit } from '../../core/settings/setting_choices.ts';
import type { LayoutSize } from '../../orvy_design/layout/view_size.ts';
import type { MediaEngine } from '../../platform/media/media_engine.ts';
import type { MediaVideo } from '../../platform/media/media_state.ts';

/** The engine reckons sizes for a picture of this height. */
const ENGINE_HEIGHT = 720;
/** Text in a smaller view shrinks with it, or it would hide the picture. */
const SMALL_VIEW: LayoutSize = { width: 720, height: 400 };

/** In logical pixels of the screen, whatever the size of the picture. */
const SIZES = {
  'sub-font-size': 32,
  'sub-margin-x': 16,
  'sub-margin-y': 24,
  'sub-shadow-offset': 4,
};
const LOOK = {
  'sub-color': '#FFFFFF',
  'sub-back-color': '#AB000000',
  'sub-border-size': '0',
  // Where the engine knows it, the background needs it.
  'sub-border-style': 'background-box',
  // Else text shrinks as much as the picture is cropped.
  'sub-scale-with-window': 'no',
};

/** A picture as it lies in a view. */
interface SeenPicture {
  readonly view: LayoutSize;
  readonly video: MediaVideo | undefined;
  readonly fit: DefaultVideoFit;
}

/** White on a dark ground. Holds for all openings of the engine. */
export async function styleSubtitles(engine: MediaEngine, picture: SeenPicture): Promise<void> {
  const scale = textScale(picture);
  const sizes = Object.entries(SIZES).map(([name, size]) => [name, `${Math.round(size * scale)}`]);
  const changes = [...Object.entries(LOOK), ...sizes].map(([name = '', value = '']) =>
    engine.setProperty(name, value),
  );
  // Versions of the engine differ in what they know; the rest still helps.
  await Promise.allSettled(changes);
}

/** Keeps them above what covers the lower edge of the view. */
export function liftSubtitles(
  engine: MediaEngine,
  picture: SeenPicture,
  coveredHeight: number,
): void {
  const height = pictureHeight(picture);
  const barHeight = (picture.view.height - height) / 2;
  const lift = Math.min(height, Math.max(0, coveredHeight - barHeight));
  const percent = Math.round(100 * (1 - lift / height));
  // An engine that is gone shows none.
  engine.setProperty('sub-pos', `${percent}`).catch(() => undefined);
}

/** From logical pixels to those that the engine reckons with. */
function textScale(picture: SeenPicture): number {
  const { view, fit } = picture;
  const shrink = Math.min(1, view.width / SMALL_VIEW.width, view.height / SMALL_VIEW.height);
  // The engine sizes text for the whole picture, also where it crops it.
  const height = pictureHeight({ ...picture, fit: fit === 'zoom' ? 'fit' : fit });
  return (shrink * ENGINE_HEIGHT) / height;
}

function pictureHeight({ view, video, fit }: SeenPicture): number {
  if (!video || fit !== 'fit') return view.height;
  return Math.min(view.height, (view.width * video.height) / video.width);
}
