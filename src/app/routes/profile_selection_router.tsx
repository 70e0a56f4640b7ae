import { family, provider } from '../../platform/providers/providers.ts';
import { createRouter } from './create_router.ts';
import { profileEditorRoutes } from './profile_routes.tsx';
import { instantRoutePage } from './route_pages.tsx';
import * as screens from './screens.tsx';

/** For an account without a profile in use; the argument is the profile whose PIN is asked, if any. */
export const profileSelectionRouterProvider = family((pinProfileId: string | undefined) =>
  provider((ref) =>
    createRouter(ref, {
      initialLocation: '/profiles/select',
      routes: [
        {
          path: '/profiles/select',
          page: () =>
            instantRoutePage(
              <screens.ProfileSelectionPage mode="startup" pinProfileId={pinProfileId} />,
            ),
        },
        ...profileEditorRoutes(),
      ],
    }),
  ),
);
