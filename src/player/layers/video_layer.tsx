/*
 * Shows the engine's picture and keeps the subtitles fitted to it. An observer measures the layer
 * and puts its size into state; from there two effects hand it to the engine together with the
 * video and the fit. Until a first size is known, neither of them does anything.
 */
import { useEffect, useRef, useState } from 'react';
import type { LayoutSize } from '../../orvy_design/layout/view_size.ts';
import type { PictureFit } from '../../platform/host/picture_stream.ts';
import { useMedia } from '../../platform/media/use_media.ts';
import { VideoView } from '../../platform/media/video_view.tsx';
import { liftSubtitles, styleSubtitles } from '../engine/subtitle_style.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import styles from './layers.module.css';

/**
 * From the viewer's choice to the platform's word for it. The values are checked against the
 * platform's type, while the keys stay literal.
 */
const PICTURE_FITS = { fit: 'contain', zoom: 'cover', stretch: 'fill' } as const satisfies Record<
  string,
  PictureFit
>;

/** The picture, with subtitles that can be read on every screen, also above the controls. */
export function VideoLayer({ player }: { player: PlayerScaffoldState }) {
  const { engine } = player;
  const videoFit = usePlayerView(player, 'videoFit');
  const video = useMedia(engine, 'video');
  const controlsHeight = usePlayerView(player, 'controlsHeight');
  const [view, setView] = useState<LayoutSize>();
  const element = useRef<HTMLDivElement>(null);

  useEffect(() => {
    if (!element.current) return undefined;
    const observer = new ResizeObserver(([entry]) => {
      const { width = 0, height = 0 } = entry?.contentRect ?? {};
      // A box without width or height is passed over, so the last usable size stays in force.
      if (width > 0 && height > 0) setView({ width, height });
    });
    observer.observe(element.current);
    return () => observer.disconnect();
  }, []);
  useEffect(() => {
    if (view) void styleSubtitles(engine, { view, video, fit: videoFit });
  }, [engine, view, video, videoFit]);
  // Apart from the styling, so that controls which come and go only lift the subtitles. When both
  // effects run, the styling is started first.
  useEffect(() => {
    if (view) liftSubtitles(engine, { view, video, fit: videoFit }, controlsHeight);
  }, [engine, view, video, videoFit, controlsHeight]);

  return (
    <div ref={element} className={styles.layer} data-testid="player:layer:video">
      <VideoView engine={engine} fit={PICTURE_FITS[videoFit]} style={{ height: '100%' }} />
    </div>
  );
}
