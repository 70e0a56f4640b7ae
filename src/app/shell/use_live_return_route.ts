/*
 * Compares each path with the one before it and stores the tab when the step leads from a tab root
 * to the live page.
 */
import { useEffect, useRef } from 'react';
import { liveReturnRouteProvider } from '../../live/channels/live_return_route.ts';
import { TAB_ROOTS } from '../../platform/navigator/go_or_push_location.ts';
import { useRouterState } from '../../platform/navigator/use_page.ts';
import { useProviders } from '../../platform/providers/react.tsx';

/** Remembers from which tab the live page was opened. */
export function useLiveReturnRoute(): void {
  const providers = useProviders();
  const { path } = useRouterState();
  // Starts with the current path, so an app that opens on /live records nothing.
  const lastPath = useRef(path);
  useEffect(() => {
    const previous = lastPath.current;
    // Moves on with every path, not only tabs: from /search over /details/603 to /live the
    // previous one is the details page, and nothing is stored.
    lastPath.current = path;
    if (path === '/live' && previous !== '/live' && TAB_ROOTS.includes(previous)) {
      providers.read(liveReturnRouteProvider.notifier).set(previous);
    }
  }, [providers, path]);
}
