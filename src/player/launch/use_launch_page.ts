import { useMemo } from 'react';
import { usePage, useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { type LaunchPage, playbackLauncherProvider } from './playback_launcher.tsx';

/** For what is played from this page: nothing starts over what was opened meanwhile. */
export function useLaunchPage(): LaunchPage {
  const router = useRouter();
  const page = usePage();
  return useMemo(() => ({ router, isMounted: () => page?.isTop ?? false }), [router, page]);
}

/** Whether something chosen on the page is on its way to the player. */
export function useIsLaunching(page: LaunchPage): boolean {
  return useProvider(playbackLauncherProvider, (launch) => launch?.page === page);
}
