/*
 * Runs as a process of its own. It takes a data folder, a backend, an access token and a first
 * number from the command line, builds an app over that folder with a fixed session, and toggles
 * one favourite after another until the process is ended from outside. Tokens and profile are in
 * place before background sync is read.
 */
import { createHost } from '../../../../host/create_host.ts';
import { sayLine } from '../../../../test/say_line.ts';
import { apiClientProvider } from '../../../core/backend/api_client_provider.ts';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import { signedInSessionProvider } from '../../../core/session/account_session.ts';
import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { sessionOf } from '../../../core/session/testing/session_of.ts';
import {
  AsyncValue,
  overrideValue,
  ProviderContainer,
} from '../../../platform/providers/providers.ts';
import { favoritesRepositoryProvider } from '../../../watch_state/favorites_repository.ts';
import { favoriteOf } from '../../../watch_state/testing/records.ts';
import { backgroundSyncProvider } from '../background_sync.ts';

/** Adds favourites without end while each is sent, says each one that is safe, and waits to be killed. */
const [dataFolder = '', backend = '', accessToken = '', first = '0'] = process.argv.slice(2);
const host = await createHost({ dataFolder, backend });
const app = new ProviderContainer({
  overrides: [
    overrideValue(hostProvider, host),
    overrideValue(signedInSessionProvider, AsyncValue.data(sessionOf('user-1'))),
  ],
});
const client = app.read(apiClientProvider);
await client.setTokens(client.parseTokens({ access_token: accessToken }));
app.read(selectedProfileIdProvider.notifier).select('anna');
app.read(backgroundSyncProvider);

// With '5' as the fourth argument the favourites are made from 5, 6, 7 and so on. A number is said
// after its toggle has resolved, so one that was cut off in the middle is never reported.
for (let round = Number(first); ; round++) {
  await app.read(favoritesRepositoryProvider).toggle(favoriteOf(String(round)));
  await sayLine(round);
}
