import type { ReactNode } from 'react';
import { instantKind } from '../../platform/navigator/page.ts';
import type { PageRoute, Route, RouterState } from '../../platform/navigator/route.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import { appSurfaceOf } from '../root/surface_detection.ts';
import { createRouter } from './create_router.ts';
import { DetailsRouteHint } from './details_route_hint.ts';
import { DesktopHeaderInset } from './page_frame/desktop_header_inset.tsx';
import { PageGuard } from './page_frame/page_guard.tsx';
import { ShellPageBody } from './page_frame/shell_page_body.tsx';
import { profileEditorRoutes } from './profile_routes.tsx';
import {
  instantRoutePage,
  profileSelectionRoutePage,
  shellTabPage,
  titleDetailsPage,
} from './route_pages.tsx';
import * as screens from './screens.tsx';
import { parameter, settingsRoutes } from './settings_routes.tsx';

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
    page: (state) => shellTabPage(screen(state), path, appSurfaceOf(providers)),
    routes,
  });
  const title = (
    path: string,
    screen: (state: RouterState, title: TitleInputs) => ReactNode,
  ): PageRoute => ({
    path,
    page: (state) => {
      const inputs = titleInputsOf(state);
      const hasHero = inputs.hint?.heroTag !== undefined;
      return titleDetailsPage(screen(state, inputs), appSurfaceOf(providers), hasHero);
    },
  });

  return [
    {
      shell: (_, child) => child,
      routes: [
        tab('/home', () => <screens.HomeScreen />),
        tab('/search', ({ query }) => <screens.SearchPage initialQuery={query['q'] ?? ''} />),
        tab('/live', () => <screens.LivePage />),
        title('/details/:id', (_, inputs) => <screens.MovieDetailsPage {...inputs} />),
        title('/series/:id', ({ query }, inputs) => (
          <screens.SeriesDetailsPage {...inputs} season={wholeNumber(query['season'])} />
        )),
        { path: '/player', page: () => instantRoutePage(<screens.PlayerRoute />) },
        tab('/settings', () => <screens.SettingsPage />, settingsRoutes),
        { path: '/update-required', page: updateRequiredPage },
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

interface TitleInputs {
  readonly id: string;
  readonly provider: string;
  readonly hint: DetailsRouteHint | undefined;
}

function titleInputsOf(state: RouterState): TitleInputs {
  return {
    id: parameter(state, 'id'),
    provider: state.query['provider'] ?? 'tmdb',
    hint: DetailsRouteHint.of(state.extra),
  };
}

function updateRequiredPage() {
  return {
    kind: instantKind,
    content: (
      <DesktopHeaderInset underHeader={false}>
        <ShellPageBody inShellTab={false} tallTopInset>
          <PageGuard>
            <screens.UpdateRequiredPage />
          </PageGuard>
        </ShellPageBody>
      </DesktopHeaderInset>
    ),
  };
}

function wholeNumber(text: string | undefined): number | undefined {
  return text !== undefined && /^[+-]?\d+$/.test(text) ? Number(text) : undefined;
}
