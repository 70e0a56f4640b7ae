/*
 * Draws one episode as a row that can be tapped or focused, with its still, its label, its name
 * and a bar for the part watched. It keeps no state: the picker decides what is current, what is
 * busy and what a tap does.
 */
import tvIcon from '@material-symbols/svg-400/rounded/tv.svg';
import type { TmdbEpisode } from '../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { NetworkArtwork } from '../../orvy_design/artwork/network_artwork.tsx';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import { SlimProgressBar } from '../../orvy_design/progress/slim_progress_bar.tsx';
import { TvTappable } from '../../tv_focus/tv_tappable.tsx';
import styles from './episode_picker_row.module.css';

interface EpisodePickerRowProps {
  readonly episode: TmdbEpisode;
  /** Watched, from 0 to 1. */
  readonly progress: number;
  /** It plays now. */
  readonly isCurrent: boolean;
  /**
   * True for all rows while any one episode is being resolved, not just for the one tapped.
   */
  readonly isBusy: boolean;
  readonly onTap: () => void;
}

export function EpisodePickerRow(props: EpisodePickerRowProps) {
  const { episode, progress, isCurrent, isBusy, onTap } = props;
  // A name of nothing but spaces counts as missing and gives way to a text with the episode
  // number.
  const { seasonNumber, episodeNumber, name, stillUrl } = episode;
  const { episodes: texts } = useTexts();
  // Serves both an episode without a picture address and a picture that fails to load.
  const noStill = (
    <div className={styles.noStill}>
      <Icon image={tvIcon} />
    </div>
  );
  // Focus starts on the episode that plays, and a busy row stays in place but has no tap handler.
  return (
    <TvTappable borderRadius={12} autofocus={isCurrent} onTap={isBusy ? undefined : onTap}>
      <div className={styles.row} data-current={isCurrent}>
        <div className={styles.still}>
          {stillUrl ? (
            <NetworkArtwork url={stillUrl} fadeInMs={120} errorView={noStill} />
          ) : (
            noStill
          )}
        </div>
        <div className={styles.texts}>
          <p className={styles.label}>
            S{twoDigits(seasonNumber)}E{twoDigits(episodeNumber)}
          </p>
          <p className={styles.name}>{name.trim() || texts.untitled(episodeNumber)}</p>
          {progress > 0 && (
            <div className={styles.progress}>
              <SlimProgressBar value={progress} />
            </div>
          )}
        </div>
      </div>
    </TvTappable>
  );
}

/**
 * 5 becomes 05 and 12 stays 12; a longer number such as 100 isn't cut.
 */
function twoDigits(value: number): string {
  return `${value}`.padStart(2, '0');
}
