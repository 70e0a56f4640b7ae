import type { ReactNode } from 'react';
import type { Route } from '../../platform/navigator/route.ts';
import * as screens from './screens.tsx';
import { parameter, slideRoute } from './slide_route.tsx';

/** Making and changing profiles, the same in every router. */
export function profileEditorRoutes(
  frame: (screen: ReactNode) => ReactNode = (screen) => screen,
): readonly Route[] {
  return [
    slideRoute('/profiles/new', () => frame(<screens.ProfileEditorPage />)),
    slideRoute('/profiles/:id/edit', (state) =>
      frame(<screens.ProfileEditorPage id={parameter(state, 'id')} />),
    ),
  ];
}
