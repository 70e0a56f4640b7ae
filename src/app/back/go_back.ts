import {
  liveFullscreenExitProvider,
  liveFullscreenProvider,
} from '../../live/channels/live_fullscreen.ts';
import { tvPlayerProvider } from '../../native_player/tv_player/tv_player.ts';
import type { Router } from '../../platform/navigator/router.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { decideBackAction } from './decide_back_action.ts';
import { runBackExitFlow } from './run_back_exit_flow.tsx';

/** For the back key: never leaves the app without a question. */
export async function goBack(providers: Reader, router: Router): Promise<void> {
  if (!handleRouterBack(providers, router)) await runBackExitFlow(providers, router);
}

/** Goes back within the app; false when there is nowhere to go. */
export function handleRouterBack(providers: Reader, router: Router): boolean {
  // It lies over all pages.
  if (providers.read(tvPlayerProvider).goBack()) return true;
  const action = decideBackAction({
    canPop: router.canPop(),
    path: router.state.path,
    isLiveFullscreen: providers.read(liveFullscreenProvider),
  });
  if (action === 'pop') router.pop();
  if (action === 'exitLiveFullscreen') providers.read(liveFullscreenExitProvider).send();
  if (action === 'goHome') router.go('/home');
  return action !== 'unhandled';
}
