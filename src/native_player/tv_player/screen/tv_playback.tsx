import { useEffect, useState, useSyncExternalStore } from 'react';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { clockProvider } from '../../../core/environment/clock.ts';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import { timerProvider } from '../../../core/environment/timer.ts';
import { viewSize } from '../../../orvy_design/layout/view_size.ts';
import type { Router } from '../../../platform/navigator/router.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { sourceAnswers } from '../../../player/page/source_answers.ts';
import type { PlayerInputs } from '../../../player/scaffold/player_inputs.ts';
import { PlayerScaffold } from '../../../player/scaffold/player_scaffold.tsx';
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
  if (request) {
    return (
      <RunningPlayback session={session} request={request} player={player} onCreated={setPlayer} />
    );
  }
  return (
    <HeldChannel
      session={session}
      onRetry={() =>
        void session.presentChannel().then((found) => setRequest(found ?? session.order.request))
      }
      onChannels={() => void showChannels(layers, session).then(setRequest)}
      onZap={(direction) => void session.questions.adjacentChannel(direction).then(setRequest)}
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
    ...sourceAnswers(session.alternates, layers, 'tv'),
    ...episodeAnswers(session),
    adjacentLiveChannel: (_request, direction) => questions.adjacentChannel(direction),
    liveChannelByNumber: (_request, number) => questions.channelByNumber(number),
    livePicker: () => over(showChannels(layers, session)),
    presentLiveChannel: () => session.presentChannel(),
    liveOsdInfo: () => questions.osdInfo(),
    onLeftOfChannel: () => void openRail(),
  };
}
