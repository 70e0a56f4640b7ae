import { signedInSessionProvider } from '../../core/session/account_session.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import { provider, sameValue } from '../../platform/providers/providers.ts';

/** The profile whose data can be kept in step: none for a guest, or while the backend is away. */
export const syncScopeProvider = provider<UserScope | undefined>(
  (ref) => {
    const session = ref.watch(signedInSessionProvider, ({ value }) => value);
    const accountId = session?.offline ? '' : session?.user.id.trim();
    const profileId = ref.watch(selectedProfileIdProvider)?.trim();
    return accountId && profileId ? { accountId, profileId } : undefined;
  },
  { equals: sameValue },
);
