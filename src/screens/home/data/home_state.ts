import { signedInSessionProvider } from '../../../core/session/account_session.ts';
import { provider } from '../../../platform/providers/providers.ts';
import { homeOfflineSessionProvider } from '../status/home_session.ts';
import { homeCatalogSlowProvider, tmdbHomeCatalogProvider } from './tmdb_home_catalog.ts';

export const homeOnlineSessionProvider = provider((ref) =>
  ref.watch(signedInSessionProvider, ({ value }) => value !== undefined && !value.offline),
);

/** The user's own sources stand in for the film database, also while it is asked again after a failure. */
export const homeLocalFallbackProvider = provider(
  (ref) => {
    const { hasValue, hasError } = ref.watch(tmdbHomeCatalogProvider, (catalog) => ({
      hasValue: catalog.hasValue,
      hasError: catalog.hasError,
    }));
    if (hasValue) return false;
    return (
      hasError || (ref.watch(homeCatalogSlowProvider) && !ref.watch(homeOnlineSessionProvider))
    );
  },
  { auto: true },
);

/** Something that the home needs can't be reached. */
export const homeDegradedProvider = provider(
  (ref) => ref.watch(homeOfflineSessionProvider) || ref.watch(homeLocalFallbackProvider),
  { auto: true },
);
