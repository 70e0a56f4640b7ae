/*
 * Lays out the app's pages as a table of routes and makes the router that starts at `/home`. One
 * group shares a `NavigationShell` around its pages; choosing and editing profiles happens outside
 * it. A route turns its state into the input of a screen, from the path, the query or the `extra`
 * object, and wraps the screen in a page that decides how it comes into view.
 */
import type { ReactNode } from 'react';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { appSurfaceOf } from '../../core/environment/surface_detection.ts';
import type { PageRoute, Route, RouterState } from '../../platform/navigator/route.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import { DetailsRouteHint } from '../../screens/titles/details_route_hint.ts';
import { NavigationShell } from '../shell/navigation_shell.tsx';
import { createRouter } from './create_router.ts';
import { PageArtOwner } from './page_frame/page_art_owner.tsx';
import { profileEditorRoutes } from './profile_routes.tsx';
import {
  instantRoutePage,
  instantShellPage,
  profileSelectionRoutePage,
  shellTabPage,
  titleDetailsPage,
} from './route_pages.tsx';
import * as screens from './screens.tsx';
import { settingsPageOf, settingsRoutes } from './settings_routes.tsx';
import { parameter } from './slide_route.tsx';

/** The pages of the app itself, once all gates are passed. */
export const appRouterProvider = provider((ref) =>
  createRouter(ref, { initialLocation: '/home', routes: appRoutes(ref) }),
);

function appRoutes(providers: Reader): readonly Route[] {
  const tab = (
    path: string,
    screen: (state: RouterState) => ReactNode,
    routes?: readonly Route[],
  ): PageRoute => ({
    path,
    // The surface is asked for each time a page is made, not once for the table, so the routes
    // hold no value that could go stale.
    page: (state) => shellTabPage(screen(state), path, appSurfaceOf(providers)),
    routes,
  });
  const title = (
    path: string,
    screen: (state: RouterState, props: screens.TitleProps) => ReactNode,
  ): PageRoute => ({
    path,
    page: (state) => {
      const props = titlePropsOf(state);
      // The hint is optional, as a title can also be opened by its path alone; that counts as
      // having no hero.
      const hasHero = props.hint?.heroTag !== undefined;
      return titleDetailsPage(screen(state, props), appSurfaceOf(providers), hasHero);
    },
  });

  return [
    {
      shell: (_, child) => <NavigationShell>{child}</NavigationShell>,
      routes: [
        tab('/home', () => <screens.HomeScreen />),
        tab('/search', ({ query }) => (
          // It also opens over the page of a title.
          <PageArtOwner>
            <screens.SearchPage initialQuery={query['q'] ?? ''} />
          </PageArtOwner>
        )),
        tab('/live', () => <screens.LivePage />),
        title('/details/:id', (_, props) => <screens.MovieDetailsPage {...props} />),
        title('/series/:id', ({ query }, props) => (
          <screens.SeriesDetailsPage {...props} season={wholeNumber(query['season'])} />
        )),
        {
          path: '/player',
          // The request travels in `extra` and not in the path, so the path by itself does not say
          // what to play.
          page: ({ extra }) =>
            instantRoutePage(<screens.PlayerRoute request={PlaybackRequest.of(extra)} />),
        },
        tab('/settings', () => <screens.SettingsPage pageOf={settingsPageOf} />, settingsRoutes),
        { path: '/update-required', page: () => instantShellPage(<screens.UpdateRequiredPage />) },
      ],
    },
    {
      path: '/profiles/select',
      page: () =>
        profileSelectionRoutePage(<screens.ProfileSelectionRoute />, appSurfaceOf(providers)),
    },
    ...profileEditorRoutes(),
  ];
}

/**
 * Without a `provider` in the query the id is taken as one of TMDB, so links to titles from
 * elsewhere have to name theirs.
 */
function titlePropsOf(state: RouterState): screens.TitleProps {
  return {
    id: parameter(state, 'id'),
    provider: state.query['provider'] ?? 'tmdb',
    hint: DetailsRouteHint.of(state.extra),
  };
}

/**
 * Takes digits with an optional sign and nothing else: `3` gives 3 and `-1` gives -1, while `2.5`,
 * `1e3` and an empty text give undefined. The pattern is needed because `Number` alone would turn
 * the empty text into 0 and `1e3` into 1000.
 */
function wholeNumber(text: string | undefined): number | undefined {
  return text !== undefined && /^[+-]?\d+$/.test(text) ? Number(text) : undefined;
}
