/*
 * Joins the router, the search and the profile chip to the scaffold of a phone or a desktop. Both
 * scaffolds take the same props, so the rules for navigation and for the bare screen stand here
 * once.
 */
import type { ReactNode } from 'react';
import { liveFullscreenProvider } from '../../live/channels/live_fullscreen.ts';
import { goOrPushLocation } from '../../platform/navigator/go_or_push_location.ts';
import { useRouter, useRouterState } from '../../platform/navigator/use_page.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { DesktopShellScaffold } from './desktop/desktop_shell_scaffold.tsx';
import { MobileShellScaffold } from './mobile/mobile_shell_scaffold.tsx';
import { ShellProfileChip } from './shell_profile_chip.tsx';
import { useShellSearch } from './use_shell_search.ts';

interface SearchShellProps {
  readonly surface: 'mobile' | 'desktop';
  readonly children: ReactNode;
}

/** The shell of phone and desktop: both search in a field above the pages. */
export function SearchShell({ surface, children }: SearchShellProps) {
  const router = useRouter();
  const { path } = useRouterState();
  const isLiveFullscreen = useProvider(liveFullscreenProvider);
  const search = useShellSearch();
  const Scaffold = surface === 'desktop' ? DesktopShellScaffold : MobileShellScaffold;
  return (
    <Scaffold
      path={path}
      isBare={path === '/player' || (path === '/live' && isLiveFullscreen)}
      search={search}
      profileChip={<ShellProfileChip />}
      onNavigate={(location) => {
        // Comes before the navigation, while the search still belongs to the old page: on /live,
        // dismissing hands the typed text to the channel filter.
        search.dismiss();
        search.field.current?.blur();
        goOrPushLocation(router, location);
      }}
    >
      {children}
    </Scaffold>
  );
}
