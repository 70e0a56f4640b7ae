import { provider, type Reader, type Ref } from '../../platform/providers/providers.ts';
import { signedInSessionProvider } from './account_session.ts';
import { selectedProfileIdProvider } from './selected_profile_id.ts';

/** Whose rows are meant: those of one profile of one account. */
export interface UserScope {
  readonly accountId: string;
  readonly profileId: string;
}

export type IdReader = () => Promise<string | undefined>;

/** None unless an account is signed in and has a profile selected. */
export async function resolveUserScope(
  readAccountId: IdReader,
  readProfileId: IdReader,
): Promise<UserScope | undefined> {
  const accountId = (await readAccountId())?.trim();
  const profileId = (await readProfileId())?.trim();
  return accountId && profileId ? { accountId, profileId } : undefined;
}

/** Waits while the session is being restored at the start. A session that failed is none. */
export async function readCurrentAccountId(providers: Reader): Promise<string | undefined> {
  const state = providers.read(signedInSessionProvider);
  const session = state.hasValue ? state.value : await state.future.catch(() => undefined);
  return session?.user.id;
}

export async function readActiveProfileId(providers: Reader): Promise<string | undefined> {
  return providers.read(selectedProfileIdProvider);
}

/** Computes a provider anew when another account or profile comes into use. */
export function watchUser(ref: Ref): void {
  ref.watch(signedInSessionProvider, ({ value }) => value?.user.id);
  ref.watch(selectedProfileIdProvider);
}

/** Asked afresh for every operation: the profile may have changed since the last one. */
export type ReadUserScope = () => Promise<UserScope | undefined>;

export const userScopeReaderProvider = provider<ReadUserScope>(
  (ref) => () =>
    resolveUserScope(
      () => readCurrentAccountId(ref),
      () => readActiveProfileId(ref),
    ),
);
