/*
 * Heads the list of streams with the picture, number, air date, name and overview of the episode.
 * Parts that are missing are left out, except the name, which falls back to a numbered title.
 */
import type { TmdbEpisode } from '../../../catalog/tmdb/tmdb_titles.ts';
import { uiLocaleProvider } from '../../../core/texts/app_locale.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import styles from './episodes.module.css';

/** Tells of an episode above its streams. */
export function EpisodeSheetHeader({ episode }: { episode: TmdbEpisode }) {
  const { episodes: texts } = useTexts();
  const locale = useProvider(uiLocaleProvider);
  const { seasonNumber, episodeNumber, stillUrl, overview, airDate } = episode;
  // 5 becomes "05"; numbers of two or more digits stay as they are.
  const twoDigits = (number: number) => String(number).padStart(2, '0');
  const date = dateOf(airDate);
  // Undefined without a valid date; the filter below then drops it together with its separator,
  // leaving just the code.
  const aired = date && texts.aired(date.toLocaleDateString(locale, { dateStyle: 'medium' }));
  const code = `S${twoDigits(seasonNumber)}E${twoDigits(episodeNumber)}`;
  return (
    <div className={styles.sheetHeader}>
      {stillUrl && (
        <div className={styles.sheetStill}>
          <NetworkArtwork url={stillUrl} fadeInMs={120} errorView={null} />
        </div>
      )}
      <p className={styles.number}>{[code, aired].filter(Boolean).join(' · ')}</p>
      <h3 className={styles.sheetName}>{episode.name.trim() || texts.untitled(episodeNumber)}</h3>
      {overview && <p className={styles.sheetOverview}>{overview}</p>}
    </div>
  );
}

/** A day of the calendar, wherever people are. */
function dateOf(airDate = ''): Date | undefined {
  // A date with a time but no zone is read as local time, whereas a bare date is read as UTC and
  // would show the day before in zones west of it. A missing date leaves "T00:00", which is
  // invalid and ends as undefined.
  const date = new Date(`${airDate.slice(0, 10)}T00:00`);
  return Number.isNaN(date.getTime()) ? undefined : date;
}
