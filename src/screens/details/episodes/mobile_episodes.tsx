/*
 * Lists the selected season on a phone: chips on top, then rows that open an episode when tapped
 * and carry a menu button. The chips stand outside the part that switches between rows, failure
 * and loader, so the season can be changed in any of these states. Rows are added bit by bit
 * instead of all at once. What a tap or a menu choice does is up to the season model.
 */
import type { TmdbEpisode } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useGrowingCount } from '../../../orvy_design/cards/use_growing_count.ts';
import { PressScaleSurface } from '../../../orvy_design/controls/press_scale_surface.tsx';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import { episodeLine, episodeWatchState } from '../facts/episode_facts.ts';
import { DetailsSection } from '../phone/details_section.tsx';
import { OverflowMenuButton } from '../phone/overflow_menu_button.tsx';
import { EpisodeStill } from './episode_still.tsx';
import styles from './episodes.module.css';
import { EpisodesFailure } from './episodes_failure.tsx';
import { SeasonChips } from './season_chips.tsx';
import type { SeasonModel } from './season_model.ts';

export function MobileEpisodes({ season }: { season: SeasonModel }) {
  const { titles, episodes: texts } = useTexts();
  const { seasons, selected, episodes } = season;
  // Zero when the selected season is unknown, which hides the count in the heading.
  const count = seasons.find(({ seasonNumber }) => seasonNumber === selected)?.episodeCount ?? 0;
  // Episodes at hand go before an error, and an error is shown only when no new load is running.
  // The key on the rows makes them start over with another season; otherwise the number of rows
  // grown for a long season would carry over to the next one.
  return (
    <DetailsSection
      title={titles.episodes}
      trailing={count > 0 && <span className={styles.count}>{texts.count(count)}</span>}
    >
      <SeasonChips {...season} />
      <div className={styles.mobileList}>
        {episodes.hasValue ? (
          <EpisodeRows key={selected} season={season} episodes={episodes.value ?? []} />
        ) : episodes.hasError && !episodes.isLoading ? (
          <EpisodesFailure season={season} retryKey="series:retry-episodes-mobile" />
        ) : (
          <div className={styles.loading}>
            <BrandLoader size="lg" />
          </div>
        )}
      </div>
    </DetailsSection>
  );
}

interface EpisodeRowsProps {
  readonly season: SeasonModel;
  readonly episodes: readonly TmdbEpisode[];
}

function EpisodeRows({ season, episodes }: EpisodeRowsProps) {
  // Only the first `count` rows are drawn. The empty element after them is what the hook watches
  // to let the count grow, and it goes away once the whole list is drawn.
  const { count, end } = useGrowingCount(episodes.length, 'vertical');
  return (
    <>
      {episodes.slice(0, count).map((episode) => (
        <MobileEpisodeRow key={episode.episodeNumber} season={season} episode={episode} />
      ))}
      {count < episodes.length && <div ref={end} />}
    </>
  );
}

interface MobileEpisodeRowProps {
  readonly season: SeasonModel;
  readonly episode: TmdbEpisode;
}

function MobileEpisodeRow({ season, episode }: MobileEpisodeRowProps) {
  const { episodes: texts } = useTexts();
  const { options } = season;
  // Blank names fall back to a numbered title, which also serves the labels of the row and its
  // menu button.
  const name = episode.name.trim() || texts.untitled(episode.episodeNumber);
  // The menu button stands beside the pressable surface, not inside it, so opening the menu is not
  // a tap on the episode as well.
  return (
    <div className={styles.mobileRow}>
      <PressScaleSurface
        isFocusable
        cornerRadius={radii.banner}
        label={`${episodeLine(episode)} · ${name}`}
        className={styles.mobileEpisode}
        onTap={() => season.openEpisode(episode)}
      >
        <div className={styles.mobileFace}>
          <EpisodeStill url={episode.stillUrl} {...episodeWatchState(episode, season.progress)} />
          <div className={styles.mobileTexts}>
            <p className={styles.number}>{episodeLine(episode)}</p>
            <p className={styles.name}>{name}</p>
            {episode.overview && <p className={styles.overview}>{episode.overview}</p>}
          </div>
        </div>
      </PressScaleSurface>
      <OverflowMenuButton
        isFlat
        label={texts.options(name)}
        entries={options.entriesFor(episode).map(({ value, icon, text }) => ({
          icon,
          text,
          // The button's entries take a callback instead of a value, so the option is bound to its
          // episode here.
          onSelected: () => options.choose(episode, value),
        }))}
      />
    </div>
  );
}
