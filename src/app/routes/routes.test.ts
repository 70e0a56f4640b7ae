/*
 * Checks the three routers from the outside: which screens a location stacks up, which props they
 * get, where redirects end and which page kind opens on which surface. The helpers read the shown
 * screens from a router, so the tests compare names and props without drawing anything. Most cases
 * share one desktop container; those about page kinds make their own, since the surface decides
 * the kind.
 */
import { describe, expect, test } from 'vitest';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { surfaceDetectionProvider } from '../../core/environment/surface_detection.ts';
import type { Router } from '../../platform/navigator/router.ts';
import { asyncProvider, override, ProviderContainer } from '../../platform/providers/providers.ts';
import { DetailsRouteHint } from '../../screens/titles/details_route_hint.ts';
import { appRouterProvider } from './app_router.tsx';
import { onboardingRouterProvider } from './onboarding_router.tsx';
import { profileSelectionRouterProvider } from './profile_selection_router.tsx';
import { routeHasAmbientArt, routeUsesTallTopInset } from './route_pages.tsx';
import { shownScreens } from './testing/shown_screen.ts';

/**
 * Replaces the detection by a fixed answer, so the result doesn't depend on the machine that runs
 * the tests.
 */
function containerFor(surface: AppSurface): ProviderContainer {
  const detection = asyncProvider<AppSurface>(() => surface);
  return new ProviderContainer({ overrides: [override(surfaceDetectionProvider, detection)] });
}

const container = containerFor('desktop');
/**
 * Carries a hero tag, which is what separates 'heroDetails' from 'mobileDetails' further down.
 */
const hint = new DetailsRouteHint('card', 'http://p', 'http://a');

/** What a location leads to, from the bottom up. */
function namesAt(router: Router, location: string): readonly string[] {
  // Moves the router that was passed in and leaves it there; the next case starts from that
  // location.
  router.go(location);
  return shownScreens(router).map(({ name }) => name);
}

describe('the app', () => {
  // One router serves the whole group, so the test for the start has to come before those that
  // navigate.
  const router = container.read(appRouterProvider);

  test('begins at home', () => {
    expect(shownScreens(router)).toMatchObject([{ name: 'HomeScreen', path: '/home' }]);
  });

  // Names run from the bottom page to the top one. The audio page lies directly on the settings,
  // while the video page has the playback page in between. A location without a route gives
  // 'none'.
  test.each([
    ['/live', ['LivePage']],
    ['/player', ['PlayerRoute']],
    ['/update-required', ['UpdateRequiredPage']],
    ['/profiles/select', ['ProfileSelectionRoute']],
    ['/profiles/new', ['ProfileEditorPage']],
    ['/settings/playback/audio', ['SettingsPage', 'LanguageSettingsPage']],
    ['/settings/preferences', ['SettingsPage', 'AdvancedSettingsPage']],
    ['/settings/playback/video', ['SettingsPage', 'PlaybackSettingsPage', 'VideoSettingsPage']],
    ['/settings/sources/add', ['SettingsPage', 'SourcesPage', 'AddSourcePage']],
    [
      '/settings/sources/s1/edit',
      ['SettingsPage', 'SourcesPage', 'SourceDetailsPage', 'EditSourcePage'],
    ],
    ['/settings/sources/import/stremio', ['SettingsPage', 'SourcesPage', 'StremioImportPage']],
    ['/nowhere', ['none']],
  ])('%s shows %j', (location, names) => {
    expect(namesAt(router, location)).toEqual(names);
  });

  // Covers how a location becomes props. The query 'caf%C3%A9+noir' is decoded to 'café noir', and
  // an encoded slash stays inside the id, as 'a/b'. A season must be a number, so 'two' becomes
  // undefined. A plain object with a hero tag is not taken for a hint.
  test.each([
    ['/search', undefined, { initialQuery: '' }],
    ['/search?q=caf%C3%A9+noir', undefined, { initialQuery: 'café noir' }],
    ['/details/603', hint, { id: '603', provider: 'tmdb', hint }],
    ['/details/603', { heroTag: 'card' }, { id: '603', provider: 'tmdb', hint: undefined }],
    [
      '/series/a%2Fb?provider=local&season=2',
      undefined,
      { id: 'a/b', provider: 'local', season: 2 },
    ],
    ['/series/7?season=two', undefined, { id: '7', season: undefined }],
    ['/settings/sources/add/m3u', undefined, { type: 'm3u' }],
    ['/settings/sources/add-result/s1', undefined, { id: 's1', inOnboarding: false }],
    ['/profiles/p1/edit', undefined, { id: 'p1' }],
  ])('%s with %o hands on %o', (location, extra, props) => {
    router.go(location, extra);
    // Only the topmost screen is examined, and props that the table doesn't name are ignored.
    expect(shownScreens(router).at(-1)?.props).toMatchObject(props);
  });

  test('a page is named by its path without the query', () => {
    router.go('/search?q=a');
    expect(router.state.path).toBe('/search');
  });
});

// The last column is the path after redirects: '/settings' ends at '/sources'. Pages for sources
// have no settings page below them here, unlike in the app, so 's1' shows a single screen.
test.each([
  ['/', ['WelcomePage'], '/'],
  ['/settings', ['OnboardingSourcesPage'], '/sources'],
  ['/settings/sources', ['OnboardingSourcesPage'], '/sources'],
  ['/settings/account', ['OnboardingProfilesPage'], '/profiles'],
  ['/settings/sources/add', ['AddSourcePage'], '/settings/sources/add'],
  [
    '/settings/sources/add/m3u',
    ['AddSourcePage', 'AddSourceKindPage'],
    '/settings/sources/add/m3u',
  ],
  ['/settings/sources/s1', ['SourceDetailsPage'], '/settings/sources/s1'],
])('in the onboarding %s shows %j', (location, names, path) => {
  const router = container.read(onboardingRouterProvider);
  expect(namesAt(router, location)).toEqual(names);
  expect(router.state.path).toBe(path);
});

// The argument of the provider family has to arrive as a prop of the first screen.
test('the profile whose PIN is asked reaches the profile selection', () => {
  const router = container.read(profileSelectionRouterProvider('p1'));
  expect(shownScreens(router)).toMatchObject([
    { name: 'ProfileSelectionPage', props: { mode: 'startup', pinProfileId: 'p1' } },
  ]);
});

// The durations are the full ones, as written in the kinds. On a phone the same location opens in
// two ways, depending on whether a hint with a hero came along.
test.each<[AppSurface, string, unknown, string, number]>([
  ['tv', '/live', undefined, 'tvTab', 0],
  ['desktop', '/live', undefined, 'desktopTab', 0],
  ['mobile', '/live', undefined, 'mobileTab', 240],
  ['tv', '/details/1', hint, 'tvDetails', 600],
  ['desktop', '/details/1', hint, 'desktopDetails', 460],
  ['mobile', '/details/1', undefined, 'mobileDetails', 320],
  ['mobile', '/details/1', hint, 'heroDetails', 360],
  ['tv', '/profiles/select', undefined, 'instant', 0],
  ['mobile', '/profiles/select', undefined, 'profileSelection', 320],
])('on a %s %s (%o) opens as %s', async (surface, location, extra, name, durationMs) => {
  const own = containerFor(surface);
  // The detection is asynchronous. Without waiting, the router could build its page before the
  // surface is known.
  await own.read(surfaceDetectionProvider).future;
  const router = own.read(appRouterProvider);
  router.go(location, extra);
  expect(shownScreens(router).at(-1)?.kind).toMatchObject({ name, durationMs });
});

// The two answers are independent: '/search' begins below the phone's header and also below the
// desktop's, because it has no art to show there.
test.each([
  ['/home', true, true],
  ['/details/1', true, true],
  ['/search', true, false],
  ['/live', false, false],
  ['/settings', false, false],
])(
  '%s begins below the header of a phone (%s), under that of a desktop (%s)',
  (path, tall, art) => {
    expect(routeUsesTallTopInset(path)).toBe(tall);
    expect(routeHasAmbientArt(path)).toBe(art);
  },
);
