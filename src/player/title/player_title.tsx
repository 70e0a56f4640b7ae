import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { headlineTexts } from './headline_texts.ts';
import styles from './player_title.module.css';

interface PlayerTitleProps {
  readonly request: PlaybackRequest;
}

/** Names what plays: one line each for the title and the episode. */
export function PlayerTitle({ request }: PlayerTitleProps) {
  const { title, episode } = headlineTexts(request);
  return (
    <div className={styles.headline}>
      <p className={styles.title} data-testid="player:headline-title">
        {title}
      </p>
      {episode && (
        <p className={styles.episode} data-testid="player:headline-episode">
          {episode}
        </p>
      )}
    </div>
  );
}
