import { useEffect, useRef } from 'react';
import type { PictureFit } from '../../platform/host/picture_stream.ts';
import { useMedia } from '../../platform/media/use_media.ts';
import { VideoView } from '../../platform/media/video_view.tsx';
import { pictureHeight, styleSubtitles } from '../engine/subtitle_style.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';
import styles from './layers.module.css';

const PICTURE_FITS = { fit: 'contain', zoom: 'cover', stretch: 'fill' } as const satisfies Record<
  string,
  PictureFit
>;

/** The picture, with subtitles that are as large on every screen. */
export function VideoLayer({ player }: { player: PlayerScaffoldState }) {
  const { engine } = player;
  const videoFit = usePlayerView(player, 'videoFit');
  const video = useMedia(engine, 'video');
  const element = useRef<HTMLDivElement>(null);

  useEffect(() => {
    if (!element.current) return undefined;
    const observer = new ResizeObserver(([entry]) => {
      const height = entry ? pictureHeight(entry.contentRect, video, videoFit) : 0;
      if (height > 0) void styleSubtitles(engine, height);
    });
    observer.observe(element.current);
    return () => observer.disconnect();
  }, [engine, video, videoFit]);

  return (
    <div ref={element} className={styles.layer} data-testid="player:layer:video">
      <VideoView engine={engine} fit={PICTURE_FITS[videoFit]} style={{ height: '100%' }} />
    </div>
  );
}
