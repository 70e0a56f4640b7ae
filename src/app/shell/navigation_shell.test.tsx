/*
 * Drives the app's real router through the shells in a browser and checks what surrounds the
 * pages. `open` builds a fresh provider container and router and renders them into the shared
 * host; the tests then change routes and providers directly, without going through the controls.
 * Rendering and effects follow those changes later, so most expectations poll the DOM instead of
 * looking once.
 */
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { activeProfileProvider } from '../../account/profiles/profile_session.ts';
import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { surfaceDetectionProvider } from '../../core/environment/surface_detection.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import { channelOf } from '../../live/catalog/testing/channels.ts';
import { liveFullscreenProvider } from '../../live/channels/live_fullscreen.ts';
import { liveReturnRouteProvider } from '../../live/channels/live_return_route.ts';
import { SnackBarContext } from '../../orvy_design/notices/use_app_snack_bar.ts';
import { NavigatorView } from '../../platform/navigator/navigator_view.tsx';
import {
  asyncProvider,
  override,
  overrideValue,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { ProviderScope } from '../../platform/providers/react.tsx';
import { nextFrame } from '../../platform/testing/next_frame.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { unseenSourceIssuesProvider } from '../../sources/problems/unseen_source_issues.ts';
import { OnSurface } from '../../workbench/on_surface.tsx';
import { appRouterProvider } from '../routes/app_router.tsx';

const { host, render } = testRoot();
const setBottomInset = vi.fn<(inset: number) => void>();

/**
 * Detection runs through the callback, so a test can let it answer, throw, or answer differently
 * the next time. `surface` is separate: it sets what the surrounding OnSurface simulates and has
 * to agree with what the callback returns.
 */
function open(detectSurface: () => AppSurface, surface: AppSurface = 'tv') {
  const providers = new ProviderContainer({
    overrides: [
      overrideValue(appLocaleProvider, 'en'),
      overrideValue(activeProfileProvider, undefined),
      overrideValue(unseenSourceIssuesProvider, []),
      override(surfaceDetectionProvider, asyncProvider(detectSurface)),
    ],
  });
  const router = providers.read(appRouterProvider);
  host.style.cssText = 'position: fixed; inset: 0; width: 960px; height: 540px';
  render(
    <ProviderScope container={providers}>
      <OnSurface surface={surface}>
        <SnackBarContext value={{ show: () => {}, setBottomInset }}>
          <NavigatorView router={router} />
        </SnackBarContext>
      </OnSurface>
    </ProviderScope>,
  );
  return { providers, router };
}

/**
 * Zero means that the rail itself is gone, not merely that nothing in it is selected.
 */
const railItems = () => host.querySelectorAll('[data-focus-id^="rail:"]').length;
/**
 * Undefined as long as no rail entry is current, so polling it also waits for the first render.
 */
const selected = () => host.querySelector('[data-focus-id^="rail:"] [aria-current]')?.textContent;
/**
 * Looks for the search page in particular, so it tells something only after /search was opened.
 */
const pagesAreMounted = () => host.querySelector('main[aria-label=Search]') !== null;

const channel = PlaybackRequest.forLiveChannel(channelOf('c'), { userAgent: '' });

test('on a TV the rail stays beside a channel, and leaves the screen to a film', async () => {
  const { providers, router } = open(() => 'tv');
  router.go('/search');
  await expect.poll(pagesAreMounted).toBe(true);
  await expect.poll(selected).toBe('Search');
  // The playback is set before the route, so the shell already finds a live one when /player
  // arrives and marks Live.
  providers.read(currentPlaybackProvider.notifier).open(channel);
  void router.push('/player');
  await expect.poll(selected).toBe('Live');
  // The route stays /player and only `isLive` changes. That alone must turn the shown path from
  // /live to /player and take the rail away.
  providers.read(currentPlaybackProvider.notifier).open({ ...channel, isLive: false });
  await expect.poll(railItems).toBe(0);
  // The search page lies under the player and must survive the bare shell; unmounting it would
  // lose its state before the pop below.
  expect(pagesAreMounted()).toBe(true);
  router.pop();
  await expect.poll(selected).toBe('Search');

  router.go('/live');
  providers.read(liveFullscreenProvider.notifier).set(true);
  await expect.poll(railItems).toBe(0);
  // Full screen is still set here. The rail must come back all the same, because the flag counts
  // only while the path is /live.
  router.go('/settings/privacy');
  await expect.poll(selected).toBe('Settings');
});

test('the live page leads back to the tab from which it was opened', async () => {
  const { providers, router } = open(() => 'tv');
  await expect.poll(selected).toBe('Home');
  const returnRoute = () => providers.read(liveReturnRouteProvider);
  // The first /live records /search. The second comes from /details/603, which is no tab, so the
  // recorded route must stay.
  for (const location of ['/search', '/live', '/details/603', '/live']) {
    router.go(location);
    // Gives the effect that records the route a frame for each location; without it several
    // changes could fall into one render.
    await nextFrame();
  }
  await expect.poll(returnRoute).toBe('/search');
});

test('a surface that can’t be told is asked for again', async () => {
  // While this is empty detection throws and the notice shows. Once it is set, the retry runs the
  // same callback again and gets a surface.
  let answer: (() => AppSurface) | undefined;
  open(() => {
    if (!answer) throw new Error('The device says nothing');
    return answer();
  });
  const retry = () => host.querySelector<HTMLElement>('[data-focus-id="boot:retry-surface"]');
  await expect.poll(retry).not.toBeNull();
  answer = () => 'tv';
  await userEvent.click(retry()!);
  await expect.poll(selected).toBe('Home');
});

test('on a phone notices lie above the bar, and at the edge where it hides', async () => {
  const { router } = open(() => 'mobile', 'mobile');
  // The mock is shared by the whole file, so only its latest call says where notices lie now.
  const inset = () => setBottomInset.mock.lastCall?.[0];
  await expect.poll(inset).toBe(82);
  router.go('/details/603');
  await expect.poll(inset).toBe(0);
  router.go('/settings');
  await expect.poll(inset).toBe(82);
});
