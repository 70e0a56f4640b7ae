/*
 * Routes a newcomer through the steps of the onboarding. The saved progress decides where the
 * router starts, and later changes of it move the router to the step that is then due. Settings
 * pages are reused in a frame of the onboarding's own, and locations that belong to the full
 * settings are redirected to the matching step.
 */
import type { ReactNode } from 'react';
import {
  NO_ONBOARDING_PROGRESS,
  type OnboardingProgress,
} from '../../account/onboarding/onboarding_progress.ts';
import { onboardingProgressProvider } from '../../account/onboarding/onboarding_progress_notifier.ts';
import { onboardingLocation } from '../../account/onboarding/onboarding_steps.ts';
import { hasBackendProvider } from '../../core/backend/backend_url.ts';
import type { PageRoute, Route, RouterState } from '../../platform/navigator/route.ts';
import { provider } from '../../platform/providers/providers.ts';
import { createRouter } from './create_router.ts';
import { profileEditorRoutes } from './profile_routes.tsx';
import { onboardingPageFrame, onboardingRoutePage } from './route_pages.tsx';
import * as screens from './screens.tsx';
import { addResultProps } from './settings_routes.tsx';
import { parameter, slideRoute } from './slide_route.tsx';

/** Pages of the settings that the onboarding has in a form of its own. */
const REDIRECTS: ReadonlyMap<string, string> = new Map([
  ['/settings/sources', '/sources'],
  ['/settings', '/sources'],
  ['/settings/account', '/profiles'],
]);

/** What a newcomer goes through, from the first step that is left. It leads on as soon as one is done. */
export const onboardingRouterProvider = provider((ref) => {
  // Only a definite false counts as having no backend; while the value is still undefined, the
  // steps are chosen as if there were one.
  const locationOf = (progress: OnboardingProgress) =>
    onboardingLocation(progress, ref.read(hasBackendProvider).value !== false);
  // The routes are declared further down. That works because this function runs when the provider
  // is read, after the module has been evaluated.
  const router = createRouter(ref, {
    initialLocation: locationOf(
      ref.read(onboardingProgressProvider).value ?? NO_ONBOARDING_PROGRESS,
    ),
    // A path that isn't in the map gives undefined and stays as it is. '/settings/sources' becomes
    // '/sources', but '/settings/sources/add' is matched whole and goes on to its own route.
    redirect: ({ path }) => REDIRECTS.get(path),
    routes: onboardingRoutes,
  });
  // The second function picks the location, the third goes there. Missing or completed progress
  // gives a falsy value, so a finished onboarding is not sent back to a step.
  ref.listenTo(
    onboardingProgressProvider,
    ({ value }) => value && !value.completed && locationOf(value),
    (location) => location && router.go(location),
  );
  return router;
});

/**
 * The fixed paths under '/settings/sources' stand before ':id', whose pattern would fit 'add' as
 * well. A nested route lies over its parent: '/settings/sources/add/m3u' shows the kind's page
 * above the page for adding.
 */
const onboardingRoutes: readonly Route[] = [
  step('/', <screens.WelcomePage />),
  step('/login', <screens.SignInPage />),
  step('/qr', <screens.DeviceCodeSignInPage />),
  step('/register', <screens.RegisterPage />),
  step('/sources', <screens.OnboardingSourcesPage />),
  step('/profiles', <screens.OnboardingProfilesPage />),
  framed('/settings/sources/add', () => <screens.AddSourcePage />, [
    framed(':type', (state) => <screens.AddSourceKindPage type={parameter(state, 'type')} />),
  ]),
  framed('/settings/sources/import/stremio', () => <screens.StremioImportPage />),
  framed('/settings/sources/add-result/:id', (state) => (
    <screens.SourceAddResultPage {...addResultProps(state)} inOnboarding />
  )),
  framed(
    '/settings/sources/:id',
    (state) => <screens.SourceDetailsPage id={parameter(state, 'id')} />,
    [framed('edit', (state) => <screens.EditSourcePage id={parameter(state, 'id')} />)],
  ),
  ...profileEditorRoutes(onboardingPageFrame),
];

function step(path: string, screen: ReactNode): PageRoute {
  return { path, page: () => onboardingRoutePage(screen) };
}

/**
 * The frame goes around the screen inside the sliding page, so the background moves along with it.
 */
function framed(
  path: string,
  screen: (state: RouterState) => ReactNode,
  routes?: readonly Route[],
): PageRoute {
  return slideRoute(path, (state) => onboardingPageFrame(screen(state)), routes);
}
