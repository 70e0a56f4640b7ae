import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { TAB_ROOTS } from '../../platform/navigator/go_or_push_location.ts';

export const BackAction = enumeration('BackAction', [
  'pop',
  'exitLiveFullscreen',
  'goHome',
  'unhandled',
]);
export type BackAction = ValueOf<typeof BackAction>;

interface BackSituation {
  readonly canPop: boolean;
  readonly path: string;
  readonly isLiveFullscreen: boolean;
}

/** What going back means there; `unhandled` where it could only mean to leave the app. */
export function decideBackAction({ canPop, path, isLiveFullscreen }: BackSituation): BackAction {
  if (canPop) return 'pop';
  if (path === '/live' && isLiveFullscreen) return 'exitLiveFullscreen';
  return path !== '/home' && TAB_ROOTS.includes(path) ? 'goHome' : 'unhandled';
}
