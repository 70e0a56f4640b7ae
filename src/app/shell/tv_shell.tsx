/*
 * Puts the TV's rail beside the pages and derives its state from the route, the current playback
 * and live full screen. Two paths are at work: the real one, and a shown one that counts a playing
 * channel as part of the live tab.
 */
import type { ReactNode } from 'react';
import { activeProfileProvider } from '../../account/profiles/profile_session.ts';
import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { liveFullscreenProvider } from '../../live/channels/live_fullscreen.ts';
import { shellDestinations } from '../../orvy_design/shells/shell_destinations.ts';
import { TvNavigationShell } from '../../orvy_design/shells/tv/tv_navigation_shell.tsx';
import { goOrPushLocation } from '../../platform/navigator/go_or_push_location.ts';
import { useRouter, useRouterState } from '../../platform/navigator/use_page.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { TvRailStatus } from '../../screens/home/status/tv_rail_status.tsx';
import { TvRailProfile } from './tv_rail_profile.tsx';

/** The shell of a TV: its rail leads to the tabs and to the profiles. */
export function TvShell({ children }: { children: ReactNode }) {
  const texts = useTexts();
  const router = useRouter();
  const { path } = useRouterState();
  const profile = useProvider(activeProfileProvider);
  // Undefined when nothing plays, which then counts as not live.
  const isLivePlayback = useProvider(currentPlaybackProvider, (playback) => playback?.isLive);
  const isLiveFullscreen = useProvider(liveFullscreenProvider);
  // Channels play on the player's page, but belong to the live one.
  const shownPath = path === '/player' && isLivePlayback ? '/live' : path;
  // A film on /player makes the shell bare, while a channel there is shown as /live and keeps the
  // rail. Full screen is tested against the real path, so it has no effect on the player's page.
  return (
    <TvNavigationShell
      location={path}
      isBare={shownPath === '/player' || (path === '/live' && isLiveFullscreen)}
      destinations={shellDestinations.map(({ path: target, label, icon }) => ({
        label: label(texts),
        icon,
        isSelected: shownPath.startsWith(target),
        onSelect() {
          // Choosing Live beside a playing channel does nothing, since leaving /player would end
          // the view of it. Other tabs navigate even when selected, as from /settings/privacy to
          // the root of the settings.
          if (target !== '/live' || shownPath !== '/live') goOrPushLocation(router, target);
        },
      }))}
      foot={<TvRailStatus />}
      profileElement={profile && <TvRailProfile profile={profile} />}
      profileName={profile?.name}
    >
      {children}
    </TvNavigationShell>
  );
}
