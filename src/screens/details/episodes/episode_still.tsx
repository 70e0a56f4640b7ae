/*
 * Draws the still of an episode, or a film icon when it has no address, and lays the watched mark
 * and the progress bar over it. The two are independent of each other: the props alone decide
 * which of them appear.
 */
import watchedIcon from '@material-symbols/svg-400/rounded/check_circle-fill.svg';
import movieIcon from '@material-symbols/svg-400/rounded/movie.svg';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { SlimProgressBar } from '../../../orvy_design/progress/slim_progress_bar.tsx';
import styles from './episodes.module.css';

interface EpisodeStillProps {
  readonly url: string | undefined;
  readonly isWatched: boolean;
  /**
   * Undefined draws no bar, while 0 still draws one at its start.
   */
  readonly progress: number | undefined;
}

/** The picture of an episode, with how far it was watched. */
export function EpisodeStill({ url, isWatched, progress }: EpisodeStillProps) {
  return (
    <div className={styles.still} data-watched={isWatched}>
      {url ? (
        <NetworkArtwork url={url} fadeInMs={120} errorView={null} />
      ) : (
        <Icon image={movieIcon} size={28} className={styles.noStill} />
      )}
      {isWatched && <Icon image={watchedIcon} size={30} className={styles.check} />}
      {progress !== undefined && (
        <div className={styles.progress}>
          <SlimProgressBar value={progress} />
        </div>
      )}
    </div>
  );
}
