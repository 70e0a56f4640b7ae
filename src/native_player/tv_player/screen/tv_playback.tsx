import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { clockProvider } from '../../../core/environment/clock.ts';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import { timerProvider } from '../../../core/environment/timer.ts';
import { viewSize } from '../../../orvy_design/layout/view_size.ts';
import type { Router } from '../../../platform/navigator/router.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { PlayerScaffold } from '../../../player/layout/player_scaffold.tsx';
import { sourceAnswers } from '../../../player/page/source_answers.ts';
import type { PlayerInputs } from '../../../player/scaffold/player_inputs.ts';
import type { PlayerScaffoldState } from '../../../player/scaffold/player_scaffold_state.ts';
import { showChannels } from '../channels/channels_panel.tsx';
import { showOptions } from '../layers/options_panel.tsx';
import { showRail } from '../layers/rail_layer.tsx';
import { episodeAnswers, reportsTo } from '../session/scaffold_inputs.ts';
import type { TvSession } from '../session/tv_session.ts';
import { goBackFrom } from './go_back.ts';
import { HeldChannel, SessionLayers } from './session_layers.tsx';

/** Plays what the session is to play, unless that failed last time: then the viewer is asked. */
export function TvPlayback({ session }: { session: TvSession }) {
  const layers = useRouter();
  const [player, setPlayer] = useState<PlayerScaffoldState>();
  useEffect(
    () => session.answerBackKey(() => goBackFrom(session, player, layers)),
    [session, player, layers],
  );
  const [request, setRequest] = useState(() =>
    session.order.request.startHeld ? undefined : session.order.request,
  );
  const isAsking = useRef(false);
  /** One at a time: with each answer the app has changed channels, but only the first one begins to play. */
  const playInstead = async (ask: () => Promise<PlaybackRequest | undefined>): Promise<void> => {
    if (isAsking.current) return;
    isAsking.current = true;
    try {
      setRequest(await ask());
    } finally {
      isAsking.current = false;
    }
  };
  if (request) {
    return (
      <RunningPlayback session={session} request={request} player={player} onCreated={setPlayer} />
    );
  }
  return (
    <HeldChannel
      session={session}
      onRetry={() =>
        void playInstead(async () => (await session.presentChannel()) ?? session.order.request)
      }
      onChannels={() => void playInstead(() => showChannels(layers, session))}
      onZap={(direction) => void playInstead(() => session.questions.adjacentChannel(direction))}
      onNumber={(number) => void playInstead(() => session.questions.channelByNumber(number))}
    />
  );
}

interface RunningPlaybackProps {
  readonly session: TvSession;
  readonly request: PlaybackRequest;
  readonly player: PlayerScaffoldState | undefined;
  readonly onCreated: (player: PlayerScaffoldState) => void;
}

/** The player with what a TV has besides: rail, channels, guide and options. */
function RunningPlayback({ session, request, player, onCreated }: RunningPlaybackProps) {
  const layers = useRouter();
  const view = useSyncExternalStore(session.listen, () => session.view);
  return (
    <>
      <PlayerScaffold
        {...session.order.wishes}
        request={request}
        host={useProvider(hostProvider)}
        surface="tv"
        now={useProvider(clockProvider)}
        startTimer={useProvider(timerProvider)}
        viewSize={viewSize}
        layers={layers}
        embedded={false}
        openLivePickerOnStart={false}
        onCreated={(created) => {
          session.follow(created);
          onCreated(created);
        }}
        {...reportsTo(session)}
        {...answersFrom(session, layers, player)}
        announcedEpisode={view.announcedEpisode}
        channelOptions={
          player && {
            label: session.order.words['liveOptionsTitle'] ?? '',
            open: () =>
              void player.controls.keepControlsWhile(showOptions(layers, session, player)),
          }
        }
      />
      {player && <SessionLayers session={session} view={view} player={player} />}
    </>
  );
}

function answersFrom(
  session: TvSession,
  layers: Router,
  player: PlayerScaffoldState | undefined,
): Partial<PlayerInputs> {
  const { questions, order } = session;
  const { appRail } = order;
  const over = <T,>(list: Promise<T>) => player?.controls.hideControlsWhile(list) ?? list;
  const openRail = async (): Promise<void> => {
    const path = appRail && (await over(showRail(layers, appRail)));
    if (path !== undefined) session.finish('navigate', path);
  };
  return {
    ...(!order.request.isLive &&
      sourceAnswers(session.alternates, layers, 'tv', questions.renewStream)),
    ...episodeAnswers(session),
    adjacentLiveChannel: (_request, direction) => questions.adjacentChannel(direction),
    liveChannelByNumber: (_request, number) => questions.channelByNumber(number),
    livePicker: () => over(showChannels(layers, session)),
    presentLiveChannel: () => session.presentChannel(),
    liveOsdInfo: () => questions.osdInfo(),
    onLeftOfChannel: () => void openRail(),
  };
}
