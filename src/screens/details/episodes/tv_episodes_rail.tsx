/*
 * Lays out the selected season as a row of focusable cards for a TV, with season chips and a hint
 * beside the title. The season model is the one source of state: its `episodes` give the cards,
 * and `standInFor` turns the same value into what is shown while there are no cards. Selecting a
 * card opens the episode through the model, and a long press hands it to `onOptions`.
 */
import type { TmdbEpisode } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { TitledCardRail } from '../../../orvy_design/cards/titled_card_rail.tsx';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import { episodeLine, episodeWatchState } from '../facts/episode_facts.ts';
import { EpisodeStill } from './episode_still.tsx';
import styles from './episodes.module.css';
import { EpisodesFailure } from './episodes_failure.tsx';
import { SeasonChips } from './season_chips.tsx';
import type { SeasonModel } from './season_model.ts';

/**
 * Also the height of the loader, so the row does not jump when its cards arrive.
 */
const ROW_HEIGHT = 308;
const CORNER_RADIUS = 14;
const ENTRY_PRIORITY = 40;

interface TvEpisodesRailProps {
  readonly season: SeasonModel;
  readonly onOptions: (episode: TmdbEpisode) => void;
}

export function TvEpisodesRail({ season, onOptions }: TvEpisodesRailProps) {
  const { titles, episodes: texts } = useTexts();
  const { seasons, selected, episodes } = season;
  // Empty while loading and after a failure too, so an empty list alone does not mean that the
  // season has no episodes; `hasValue` tells these apart.
  const list = episodes.value ?? [];
  const hasChoice = seasons.length > 1;
  // A lone season without episodes leaves no row at all. With two or more the row stays, or the
  // chips would vanish and no other season could be picked from here.
  if (episodes.hasValue && list.length === 0 && !hasChoice) return null;
  return (
    <TitledCardRail
      title={titles.episodes}
      rowHeight={ROW_HEIGHT}
      listKey={`tv-row-episodes-${selected}`}
      trailing={
        <div className={styles.trailing}>
          {hasChoice && <SeasonChips {...season} />}
          <span className={styles.hint} data-hidden={list.length === 0}>
            {texts.holdForOptions}
          </span>
        </div>
      }
      cards={list.map((episode, index) => (
        <TvEpisodeCard
          key={episode.episodeNumber}
          episode={episode}
          season={season}
          isEntry={index === 0}
          onOptions={() => onOptions(episode)}
        />
      ))}
      content={standInFor(season)}
    />
  );
}

/** For the cards, while there are none. */
function standInFor(season: SeasonModel) {
  const { hasValue, hasError, isLoading, value } = season.episodes;
  // A value goes before an error or a reload, so cards that are there stay. An empty season gets
  // an empty element, which is neither the loader nor a failure; `undefined` leaves the row to its
  // cards.
  if (hasValue) return value?.length === 0 ? <div /> : undefined;
  // An error counts only once nothing is loading, so a new attempt shows the loader instead of the
  // old failure.
  if (hasError && !isLoading) {
    return <EpisodesFailure season={season} retryKey="tv-series:retry-episodes" />;
  }
  return (
    <div className={styles.loading} style={{ height: ROW_HEIGHT }}>
      <BrandLoader size="lg" />
    </div>
  );
}

interface TvEpisodeCardProps {
  readonly episode: TmdbEpisode;
  readonly season: SeasonModel;
  readonly isEntry: boolean;
  readonly onOptions: () => void;
}

function TvEpisodeCard({ episode, season, isEntry, onOptions }: TvEpisodeCardProps) {
  const { episodes: texts } = useTexts();
  const { seasonNumber, episodeNumber, stillUrl, overview } = episode;
  // Blank names fall back to a text made from the number, so a card is never without a title.
  const name = episode.name.trim() || texts.untitled(episodeNumber);
  return (
    <div className={styles.tvCard}>
      <TvFocusable
        region="tv-page"
        label={`episode:s${seasonNumber}e${episodeNumber}`}
        borderRadius={CORNER_RADIUS}
        focusScale={1.08}
        isEntryPoint={isEntry}
        priority={ENTRY_PRIORITY}
        onSelect={() => season.openEpisode(episode)}
        onLongPress={onOptions}
      >
        <div className={styles.tvCardFace}>
          <EpisodeStill url={stillUrl} {...episodeWatchState(episode, season.progress)} />
          <div className={styles.tvCardTexts}>
            <p className={styles.number}>{episodeLine(episode)}</p>
            <p className={styles.name}>{name}</p>
            {overview && <p className={styles.overview}>{overview}</p>}
          </div>
        </div>
      </TvFocusable>
    </div>
  );
}
