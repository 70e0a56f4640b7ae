/*
 * Connects a TV session with the player scaffold. The scaffold creates the player and hands it
 * over once; from then on the session follows it, the back key acts on it and the session's layers
 * are drawn over it. In the other direction the player's questions about channels, sources and
 * episodes are passed on to the session. Lists, rail and options open as layers of the router that
 * belongs to this screen.
 */
import { useState, useSyncExternalStore } from 'react';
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
import { SessionLayers } from './session_layers.tsx';

/** The player with what a TV has besides: rail, channels, guide and options. */
export function TvPlayback({ session }: { session: TvSession }) {
  const layers = useRouter();
  // Undefined in the first render, until the scaffold calls `onCreated`. Whatever needs the player
  // is left out until then.
  const [player, setPlayer] = useState<PlayerScaffoldState>();
  // The snapshot has to stay the same object until something changes, since React renders again
  // whenever it differs from the last one.
  const view = useSyncExternalStore(session.listen, () => session.view);
  return (
    <>
      <PlayerScaffold
        {...session.order.wishes}
        request={session.order.request}
        host={useProvider(hostProvider)}
        surface="tv"
        now={useProvider(clockProvider)}
        startTimer={useProvider(timerProvider)}
        viewSize={viewSize}
        layers={layers}
        embedded={false}
        openLivePickerOnStart={false}
        onCreated={(created) => {
          // These calls use `created` and not the state, which gets its value only with the next
          // render.
          session.follow(created);
          session.answerBackKey(() => goBackFrom(session, created, layers));
          setPlayer(created);
        }}
        {...reportsTo(session)}
        {...answersFrom(session, layers, player)}
        announcedEpisode={view.announcedEpisode}
        channelOptions={
          player && {
            label: session.order.words['liveOptionsTitle'] ?? '',
            // The options keep the controls up while they are open, unlike the rail and the
            // channel list, which hide them.
            open: () =>
              void player.controls.keepControlsWhile(showOptions(layers, session, player)),
          }
        }
      />
      {player && <SessionLayers session={session} view={view} player={player} />}
    </>
  );
}

/**
 * Called anew in each render, so that the answers hold the player as soon as there is one.
 */
function answersFrom(
  session: TvSession,
  layers: Router,
  player: PlayerScaffoldState | undefined,
): Partial<PlayerInputs> {
  const { questions, order } = session;
  const { appRail } = order;
  // Hides the controls for as long as the list is open and passes its result through. Without a
  // player there is nothing to hide, and the list's own promise is returned.
  const over = <T,>(list: Promise<T>) => player?.controls.hideControlsWhile(list) ?? list;
  // The path is undefined when the order has no rail, when the rail was closed without a choice
  // and when the current destination was chosen. The session goes on in these cases; any other
  // path finishes it and goes along as the destination.
  const openRail = async (): Promise<void> => {
    const path = appRail && (await over(showRail(layers, appRail)));
    if (path !== undefined) session.finish('navigate', path);
  };
  // Sources to switch between are offered only for what isn't live. For a live request the spread
  // value is false, which adds nothing.
  return {
    ...(!order.request.isLive &&
      sourceAnswers(session.alternates, layers, 'tv', questions.renewStream)),
    ...episodeAnswers(session),
    // The session knows which channel is playing, so the player's request isn't passed on.
    adjacentLiveChannel: (_request, direction) => questions.adjacentChannel(direction),
    liveChannelByNumber: (_request, number) => questions.channelByNumber(number),
    livePicker: () => over(showChannels(layers, session)),
    presentLiveChannel: () => session.presentChannel(),
    liveOsdInfo: () => questions.osdInfo(),
    onLeftOfChannel: () => void openRail(),
  };
}
