/*
 * Picks the episode list for the surface (a rail on a TV, a section on the desktop, a plain list
 * otherwise) and joins it to the options menu. The TV and desktop lists report an episode through
 * `onOptions`; a menu opens with the entries of `season.options`, and the choice goes back to
 * `choose` there. `MobileEpisodes` gets the season alone, so no menu is opened from here for it.
 */
import type { TmdbEpisode } from '../../../catalog/tmdb/tmdb_titles.ts';
import { appSurfaceProvider } from '../../../core/environment/surface_detection.ts';
import { type MenuPlace, showPopupMenu } from '../../../orvy_design/panels/popup_menu.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { DesktopEpisodesSection } from './desktop_episodes_section.tsx';
import { MobileEpisodes } from './mobile_episodes.tsx';
import type { SeasonModel } from './season_model.ts';
import { showTvOptionsMenu } from './show_tv_options.tsx';
import { TvEpisodesRail } from './tv_episodes_rail.tsx';

interface SeriesEpisodesProps {
  readonly season: SeasonModel;
  readonly seriesName: string;
  readonly artUrl: string | undefined;
}

/** The episodes of a series in the way of the surface, each with its menu. */
export function SeriesEpisodes({ season, seriesName, artUrl }: SeriesEpisodesProps) {
  const surface = useProvider(appSurfaceProvider);
  const router = useRouter();
  const { entriesFor, choose } = season.options;

  const showEpisodeOptionsAt = async (episode: TmdbEpisode, place: MenuPlace) => {
    const option = await showPopupMenu(router, place, entriesFor(episode));
    // A menu that ends without an option changes nothing.
    if (option) choose(episode, option);
  };
  const showTvEpisodeOptions = async (episode: TmdbEpisode) => {
    const { seasonNumber, episodeNumber, stillUrl } = episode;
    // A name of blanks becomes '', and the `&&` in the subtitle then adds nothing: "S2 E5", with
    // no dot left hanging.
    const name = episode.name.trim();
    const option = await showTvOptionsMenu(router, {
      title: seriesName,
      subtitle: `S${seasonNumber} E${episodeNumber}${name && ` · ${name}`}`,
      artUrl: stillUrl ?? artUrl,
      entries: entriesFor(episode),
    });
    if (option) choose(episode, option);
  };

  // Stands below the hooks, which have to run in the same order at every render.
  if (season.seasons.length === 0) return null;
  if (surface === 'tv') {
    return (
      <TvEpisodesRail season={season} onOptions={(episode) => void showTvEpisodeOptions(episode)} />
    );
  }
  if (surface === 'desktop') {
    return (
      <DesktopEpisodesSection
        season={season}
        onOptions={(episode, place) => void showEpisodeOptionsAt(episode, place)}
      />
    );
  }
  return <MobileEpisodes season={season} />;
}
