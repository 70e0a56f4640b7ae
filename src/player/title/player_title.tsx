/*
 * Draws the lines that headlineTexts derives from a request. The second line exists only when
 * there is a tag, since a name without a tag is not an episode here.
 */
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { LabelledName } from '../../orvy_design/text/labelled_name.tsx';
import { headlineTexts } from './headline_texts.ts';
import styles from './player_title.module.css';

interface PlayerTitleProps {
  readonly request: PlaybackRequest;
}

/** Names what plays: one line each for the title and the episode. */
export function PlayerTitle({ request }: PlayerTitleProps) {
  const { title, episodeTag, episodeTitle } = headlineTexts(request);
  // The dot belongs to the label only if a name follows: "S2 E5 · " before "The Lamp", plain "S2
  // E5" otherwise.
  return (
    <div className={styles.headline}>
      <p className={styles.title} data-testid="player:headline-title">
        {title}
      </p>
      {episodeTag && (
        <div className={styles.episode} data-testid="player:headline-episode">
          <LabelledName
            label={episodeTitle ? `${episodeTag} · ` : episodeTag}
            name={episodeTitle}
          />
        </div>
      )}
    </div>
  );
}
