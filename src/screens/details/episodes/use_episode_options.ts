/*
 * Decides which options an episode's menu has and carries out the one that was picked.
 * `entriesFor` builds the entries from the season's progress, and `choose` either shows the
 * sources or changes what is kept as watched. Such a change ends in a message through `useTell`,
 * which suits it to the surface.
 */
import type { TmdbEpisode } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useHasBackend } from '../../../core/backend/use_has_backend.ts';
import { appNotificationsProvider } from '../../../core/notifications/app_notification_queue.ts';
import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import { isSignedInProvider } from '../../../core/session/is_signed_in.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useAppSnackBar } from '../../../orvy_design/notices/use_app_snack_bar.ts';
import type { MenuEntry } from '../../../orvy_design/panels/popup_menu.tsx';
import { usePage, useRouter } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import {
  changeWatched,
  type EpisodeOption,
  episodeOptions,
  type WatchedSeason,
} from './episode_options.ts';

export interface EpisodeOptions {
  readonly entriesFor: (episode: TmdbEpisode) => readonly MenuEntry<EpisodeOption>[];
  readonly choose: (episode: TmdbEpisode, option: EpisodeOption) => void;
}

/** What the menus of a season's episodes offer and do. */
export function useEpisodeOptions(
  season: WatchedSeason,
  showSources: (episode: TmdbEpisode) => void,
): EpisodeOptions {
  const texts = useTexts();
  const providers = useProviders();
  const tell = useTell(season.snapshot.title);
  const hasBackend = useHasBackend();
  // Reads the session when an option is picked, not when the menu was drawn, so a login or logout
  // in between counts. `sources` is left out of the type since `choose` deals with it first and it
  // needs no account.
  const change = async (episode: TmdbEpisode, option: Exclude<EpisodeOption, 'sources'>) => {
    // Nothing is kept of what a guest watches.
    if (!providers.read(isSignedInProvider)) tell(texts.episodes.signInToKeep, true);
    else tell(await changeWatched(providers, option, episode, season, texts));
  };
  return {
    // Without a backend `sources` is the one option that can remain, as the others change what is
    // kept.
    entriesFor: (episode) =>
      episodeOptions(episode, season.progress, texts).filter(
        ({ value }) => hasBackend || value === 'sources',
      ),
    // Returns at once: a change runs on unawaited, and its failure is reported as 'episode_option'
    // instead of reaching the caller.
    choose(episode, option) {
      if (option === 'sources') showSources(episode);
      else reportFailureUnawaited(change(episode, option), 'episode_option');
    },
  };
}

/** In the way of the surface, as long as the page is there. */
function useTell(title: string): (message: string, offersSignIn?: boolean) => void {
  const { onboarding } = useTexts();
  const providers = useProviders();
  const router = useRouter();
  const page = usePage();
  const isTv = useIsTvLayout();
  const showAppSnackBar = useAppSnackBar();
  return (message, offersSignIn = false) => {
    // `changeWatched` is awaited before its message, so the user may be on the way out by then.
    // Where there is no page at all the message is still shown.
    if (page?.isLeaving) return;
    if (isTv) {
      // The notice on a TV has no button for logging in, unlike the snack bar below, so there the
      // message alone has to say it.
      const kind = offersSignIn ? 'info' : 'success';
      const notices = providers.read(appNotificationsProvider.notifier);
      notices.show({ id: 'episode-options', kind, title, message });
    } else if (offersSignIn) {
      showAppSnackBar(message, {
        actionLabel: onboarding.logIn,
        onAction: () => void router.push('/settings/account'),
      });
    } else showAppSnackBar(message);
  };
}
