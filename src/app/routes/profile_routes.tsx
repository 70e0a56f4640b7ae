import type { ReactNode } from 'react';
import { isProfile, type Profile } from '../../account/profiles/profile.ts';
import type { Route, RouterState } from '../../platform/navigator/route.ts';
import * as screens from './screens.tsx';
import { parameter, slideRoute } from './slide_route.tsx';

/** Making and changing profiles, the same in every router. */
export function profileEditorRoutes(
  frame: (screen: ReactNode) => ReactNode = (screen) => screen,
): readonly Route[] {
  return [
    slideRoute('/profiles/new', () => frame(<screens.ProfileEditorPage />)),
    slideRoute('/profiles/:id/edit', (state) =>
      frame(<screens.ProfileEditorPage id={parameter(state, 'id')} profile={profileIn(state)} />),
    ),
  ];
}

/** The one that came with the navigation, if any. */
function profileIn({ extra }: RouterState): Profile | undefined {
  return isProfile(extra) ? extra : undefined;
}
