import type { Router } from '../../../platform/navigator/router.ts';
import type { PlayerScaffoldState } from '../../../player/scaffold/player_scaffold_state.ts';
import type { TvSession } from '../session/tv_session.ts';

const AGAIN_WITHIN_MS = 3000;

/** For the back key: closes what lies over the picture; the playback itself only at the second press. */
export function goBackFrom(session: TvSession, player: PlayerScaffoldState, layers: Router): void {
  if (layers.canPop()) {
    layers.pop();
    return;
  }
  const { hasEnded } = session.view;
  if (player.view.failure || hasEnded || session.timers.has('leaving')) {
    session.finish('userClosed');
  } else if (player.view.upNext) {
    player.upNext.dismissUpNext();
  } else if (document.activeElement?.closest('[data-player-controls]')) {
    player.controls.hideControls();
  } else {
    session.show({ isLeaving: true });
    session.timers.start('leaving', AGAIN_WITHIN_MS, () => session.show({ isLeaving: false }));
  }
}
