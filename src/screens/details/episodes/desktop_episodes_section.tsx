import type { TmdbEpisode } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { EpisodeRowCard } from '../../../orvy_design/cards/episode_row_card.tsx';
import type { MenuPlace } from '../../../orvy_design/panels/popup_menu.tsx';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import { PagedRail } from '../../../orvy_design/rails/paged_rail.tsx';
import { useDesktopSideInset } from '../../../orvy_design/shells/desktop/use_desktop_side_inset.ts';
import { episodeLine, episodeWatchState } from '../facts/episode_facts.ts';
import styles from './episodes.module.css';
import { EpisodesFailure } from './episodes_failure.tsx';
import { SeasonChips } from './season_chips.tsx';
import type { SeasonModel } from './season_model.ts';

const CARD_WIDTH = 320;

interface DesktopEpisodesSectionProps {
  readonly season: SeasonModel;
  readonly onOptions: (episode: TmdbEpisode, place: MenuPlace) => void;
}

export function DesktopEpisodesSection({ season, onOptions }: DesktopEpisodesSectionProps) {
  const { titles, episodes: texts, details } = useTexts();
  const inset = useDesktopSideInset();
  const { selected, episodes, target, progress } = season;
  // Empty while loading as well as for a season without episodes; hasValue tells the two apart
  // below.
  const list = episodes.value ?? [];
  // Other seasons must stay in reach.
  if (episodes.hasValue && list.length === 0 && season.seasons.length < 2) return null;
  // Gives -1 when there is no target, or when it lies in another season or isn't listed. No card
  // is then marked as up next, and the rail begins at 0. Otherwise one card is kept before it: a
  // target at index 5 begins the rail at 4, while 0 and 1 both begin it at 0.
  const next = list.findIndex(
    (episode) =>
      episode.seasonNumber === target?.seasonNumber &&
      episode.episodeNumber === target.episodeNumber,
  );
  return (
    <PagedRail
      listKey={selected}
      title={titles.episodes}
      height={320}
      gap={16}
      inset={inset}
      trailing={<Trailing {...season} />}
      backLabel={details.previous}
      forwardLabel={details.next}
      // One that was seen shows that there is more on the left.
      begin={{ index: next < 2 ? 0 : next - 1, cardWidth: CARD_WIDTH }}
      cards={list.map((episode, index) => {
        // A name of nothing but blanks counts as missing. The same title also names the options
        // button.
        const title = episode.name.trim() || texts.untitled(episode.episodeNumber);
        return (
          <EpisodeRowCard
            key={episode.episodeNumber}
            episodeLabel={episodeLine(episode)}
            title={title}
            stillUrl={episode.stillUrl}
            overview={episode.overview}
            {...episodeWatchState(episode, progress)}
            isUpNext={index === next}
            badgeText={texts.upNext}
            optionsLabel={texts.options(title)}
            onTap={() => season.openEpisode(episode)}
            onOptions={(place) => onOptions(episode, place)}
          />
        );
      })}
      content={standInFor(season)}
    />
  );
}

/** For the cards, while there are none. */
function standInFor(season: SeasonModel) {
  const { hasValue, hasError, isLoading, value } = season.episodes;
  // A value goes before an error, so episodes at hand stay on show even if an error comes with
  // them. Undefined leaves the rail to its cards.
  if (hasValue) return value?.length === 0 ? <div /> : undefined;
  // While a retry is running, the old error may still be there; the loader is shown then instead
  // of the failure.
  if (hasError && !isLoading) {
    return <EpisodesFailure season={season} retryKey="desktop-series:retry-episodes" />;
  }
  return (
    <div className={styles.loading} style={{ height: 180 }}>
      <BrandLoader size="lg" />
    </div>
  );
}

function Trailing(season: SeasonModel) {
  const { episodes: texts } = useTexts();
  const { seasons, selected } = season;
  // Zero when no season is selected or the selected one isn't in the list, and zero hides the
  // count.
  const count = seasons.find(({ seasonNumber }) => seasonNumber === selected)?.episodeCount ?? 0;
  return (
    <div className={styles.trailing}>
      {seasons.length > 1 && <SeasonChips {...season} />}
      {count > 0 && <span className={styles.count}>{texts.count(count)}</span>}
    </div>
  );
}
