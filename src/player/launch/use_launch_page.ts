import { useMemo } from 'react';
import { usePage, useRouter } from '../../platform/navigator/use_page.ts';
import type { LaunchPage } from './playback_launcher.tsx';

/** For what is played from this page: nothing starts over what was opened meanwhile. */
export function useLaunchPage(): LaunchPage {
  const router = useRouter();
  const page = usePage();
  return useMemo(() => ({ router, isMounted: () => page?.isTop ?? false }), [router, page]);
}
