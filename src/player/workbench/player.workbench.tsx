/*
 * Puts the player on the workbench: a page of buttons at /home prepares a situation and then opens
 * /player. Progress, settings or candidates are written first and awaited where they are
 * asynchronous, so that they are in place when the page opens. Films and episodes go through the
 * launcher, while channels, the subtitled film and the empty case push the route directly.
 * PlayerBench owns the providers and the router that all of this shares.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { streamCandidatesProvider } from '../../catalog/ranking/stream_candidates.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { FilledButton, OutlinedButton } from '../../orvy_design/controls/button.tsx';
import { SnackBarHost } from '../../orvy_design/notices/snack_bar_host.tsx';
import { NavigatorView } from '../../platform/navigator/navigator_view.tsx';
import { instantKind } from '../../platform/navigator/page.ts';
import { Router } from '../../platform/navigator/router.ts';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { ProviderScope, useProviders } from '../../platform/providers/react.tsx';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { channelsOfGroup, readStandInPanel } from '../../workbench/stand_in_panel.ts';
import type { WorkbenchItem, WorkbenchSurroundings } from '../../workbench/workbench_item.ts';
import { liveChannelRequest } from '../channels/live_channel_request.ts';
import { playbackLauncherProvider } from '../launch/playback_launcher.tsx';
import { PlayerRoute } from '../page/player_route.tsx';
import {
  channels,
  episodeIdentities,
  film,
  filmCandidates,
  firstEpisode,
  lostCandidates,
  series,
  subtitledFilmRequest,
} from './bench_titles.ts';
import { EngineAlone } from './engine_alone.tsx';
import { OTHER_DEVICE_KEY, markLaunch, providersForPlayer, storeProgress } from './stand_ins.ts';

/**
 * In milliseconds, like each position given to storeProgress.
 */
const TWO_MINUTES = 120_000;
/**
 * "safe center" falls back to the start when the buttons are taller than the page. Plain centring
 * would push the first ones above the area that can be scrolled to.
 */
const CHOICES = {
  display: 'grid',
  placeContent: 'safe center',
  gap: 12,
  height: '100%',
  overflow: 'auto',
} as const;
/**
 * 280 000 ms is 4:40, which leaves 80 s of an episode of six minutes.
 */
const SHORTLY_BEFORE_NEXT = 280_000;

export const items: readonly WorkbenchItem[] = [
  { name: 'Player: films and channels', render: (bench) => <PlayerBench {...bench} /> },
  { name: 'Player: its engine alone', render: ({ host }) => <EngineAlone host={host} /> },
];

/**
 * Route lets a caller replace the player's page, and children lets it put something around the
 * pages, inside the providers and the snack bar host.
 */
interface PlayerBenchProps extends WorkbenchSurroundings {
  readonly Route?: typeof PlayerRoute;
  readonly children?: (pages: ReactNode) => ReactNode;
}

export function PlayerBench(props: PlayerBenchProps) {
  const { host, surface, Route = PlayerRoute, children } = props;
  // Providers and router are each made once per mount. Made anew at each render, they would lose
  // the state of the player and the open page.
  const [providers] = useState(() => providersForPlayer(host, surface));
  const [router] = useState(() => benchRouter(Route));
  // Makes Escape go back. The cleanup removes the very same function, otherwise each mount would
  // leave a listener on the window.
  useEffect(() => {
    const goBack = ({ key }: KeyboardEvent): void => {
      if (key === 'Escape') router.pop();
    };
    window.addEventListener('keydown', goBack);
    return () => window.removeEventListener('keydown', goBack);
  }, [router]);
  const pages = <NavigatorView router={router} />;
  return (
    <ProviderScope container={providers}>
      <SnackBarHost>{children?.(pages) ?? pages}</SnackBarHost>
    </ProviderScope>
  );
}

function benchRouter(Route: typeof PlayerRoute): Router {
  return new Router({
    routes: [
      { path: '/home', page: () => ({ kind: instantKind, content: <Choice /> }) },
      {
        path: '/player',
        // extra is what was pushed along with the path: a request, or undefined from the button
        // "Nothing". PlaybackRequest.of gets it in both cases.
        page: ({ extra }) => ({
          kind: instantKind,
          content: <Route request={PlaybackRequest.of(extra)} />,
        }),
      },
    ],
    initialLocation: '/home',
    errorPage: () => ({ kind: instantKind, content: null }),
  });
}

function Choice() {
  const providers = useProviders();
  const router = useRouter();
  // Starts from localStorage, so a switch that was left on before a reload shows as on again.
  const [isBusy, setIsBusy] = useState(() => localStorage.getItem(OTHER_DEVICE_KEY) !== null);
  // The page as the launcher wants it. isMounted asks the router anew at each call, so it turns
  // false once another path is shown, even in the middle of a launch.
  const page = { router, isMounted: () => router.state.path === '/home' };
  const launcher = providers.read(playbackLauncherProvider.notifier);

  // Stores the position, offers the candidates and launches the first of them. An empty list ends
  // it before anything is written. For the film whose sources fail only the list changes, so
  // playback still starts from a stored 2:00, but both candidates point below /lost/.
  const playFilm = async (
    position: number,
    { completed = false, candidates = filmCandidates } = {},
  ): Promise<void> => {
    const [candidate] = candidates;
    if (!candidate) return;
    const { provider, mediaType } = film;
    // Progress and launch have to carry the same id, or the stored position would belong to
    // another title.
    const contentId = 'harbour';
    await storeProgress(providers, { provider, mediaType, contentId }, position, completed);
    providers.read(streamCandidatesProvider.notifier).set(candidates);
    // Comes after the progress is stored, so the time of that write is not measured.
    markLaunch();
    await launcher.launchMoviePlayback(page, { candidate, contentId, provider, mediaInfo: film });
  };

  // The settings are awaited before the page opens, so the player starts with them. They also stay
  // for later choices, as nothing in this component sets them back.
  const playWithSubtitles = async (): Promise<void> => {
    await providers
      .read(appSettingsProvider.notifier)
      .save(
        { preferredAudioLanguageCode: 'fr', subtitleMode: 'uiOnForeignAudio' },
        { pushRemote: false },
      );
    await router.push('/player', subtitledFilmRequest);
  };

  // Stores 4:40 for all six episodes and not just the first, so that the following ones also have
  // a position shortly before their end.
  const playEpisodes = async (): Promise<void> => {
    await providers
      .read(appSettingsProvider.notifier)
      .save({ nextEpisodeTiming: 'beforeEnd' }, { pushRemote: false });
    for (const identity of episodeIdentities) {
      await storeProgress(providers, identity, SHORTLY_BEFORE_NEXT);
    }
    // The default serves the types alone: the list has six entries, so the first one is there.
    const [{ contentId, provider } = { contentId: '', provider: '' }] = episodeIdentities;
    const place = { contentId, provider, seasonNumber: 1, episodeNumber: 1 };
    const episode = { ...place, candidate: firstEpisode, mediaInfo: series };
    await launcher.launchEpisodePlayback(page, episode);
  };

  const playChannel = async (channel: LiveChannel): Promise<void> => {
    // Unlike in playFilm, preparation counts here: the request is built after the mark, as an
    // argument of push.
    markLaunch();
    await router.push('/player', await liveChannelRequest(providers, channel));
  };

  // Reads the panel before asking for its group. Both steps happen before playChannel sets the
  // mark, so neither is measured. Without a channel in the group nothing opens.
  const playMusic = async (): Promise<void> => {
    await readStandInPanel(providers);
    const [first] = await channelsOfGroup(providers, 'Music');
    if (first) await playChannel(first);
  };

  // Writes the switch where BenchLeases looks it up at each start of playback, so it takes effect
  // without new providers. State and storage change together to keep the button's words true.
  const changeOtherDevice = (): void => {
    if (isBusy) localStorage.removeItem(OTHER_DEVICE_KEY);
    else localStorage.setItem(OTHER_DEVICE_KEY, 'yes');
    setIsBusy(!isBusy);
  };

  return (
    <div style={CHOICES}>
      <FilledButton onPressed={() => void playFilm(TWO_MINUTES)}>
        A film that was left at 2:00
      </FilledButton>
      <FilledButton onPressed={() => void playFilm(TWO_MINUTES, { completed: true })}>
        A film that was seen
      </FilledButton>
      <FilledButton onPressed={() => void playFilm(TWO_MINUTES, { candidates: lostCandidates })}>
        A film whose sources fail
      </FilledButton>
      <FilledButton onPressed={() => void playWithSubtitles()}>
        A French film for English readers
      </FilledButton>
      <FilledButton onPressed={() => void playEpisodes()}>Episodes, each left at 4:40</FilledButton>
      {channels.map((channel) => (
        <FilledButton key={channel.id} onPressed={() => void playChannel(channel)}>
          {channel.name}
        </FilledButton>
      ))}
      <FilledButton onPressed={() => void playMusic()}>A channel of a panel</FilledButton>
      <OutlinedButton onPressed={() => void router.push('/player')}>Nothing</OutlinedButton>
      <OutlinedButton aria-pressed={isBusy} onPressed={changeOtherDevice}>
        Another device {isBusy ? 'plays' : 'rests'}
      </OutlinedButton>
    </div>
  );
}
