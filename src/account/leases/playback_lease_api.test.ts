/*
 * Checks what the lease calls send to the backend and how they read its answers, through the real
 * providers with only the host replaced. Each test signs in first, as the calls are authenticated,
 * and then sets the server's answers by path.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import { type BackendWorld, createBackendWorld } from '../../core/backend/testing/backend_world.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import {
  EmptyIdentifierError,
  PlaybackConflictException,
} from '../../core/errors/value_validation_errors.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { playbackLeaseApiProvider } from './playback_lease_api.ts';
import { playbackLeaseClientProvider } from './playback_lease_client.ts';

const START = '/v1/playback/lease/start';

let world: BackendWorld;
let providers: ProviderContainer;

beforeEach(async () => {
  world = await createBackendWorld();
  providers = new ProviderContainer({ overrides: [overrideValue(hostProvider, world.host)] });
  await world.signIn(providers.read(apiClientProvider));
});

afterEach(() => world.end());

test('a lease is asked for its source, and given back by its id', async () => {
  const { server } = world.backend;
  // The slash in the id shows that it is encoded in the path of the stop request, and the null
  // that a lease without an expiry is accepted.
  server.disturb(START, { answer: jsonAnswer({ lease_id: 'a/b', expires_at: null }) });
  server.disturb(/\/stop$/, { answer: { status: 204 } });
  // The spaces around the source id must be gone in the request body.
  const lease = await providers.read(playbackLeaseApiProvider).startMainLease(' s1 ');
  const client = providers.read(playbackLeaseClientProvider);
  await client.stop(lease.leaseId);
  // A blank id is refused before anything is sent, which the empty `more` below confirms.
  await expect(client.stop(' ')).rejects.toThrow(EmptyIdentifierError);

  const [start, stop, ...more] = server.requests;
  expect(JSON.parse(String(start?.body))).toEqual({
    playback_kind: 'player_main',
    source_id: 's1',
  });
  expect(stop?.path).toBe('/v1/playback/lease/a%2Fb/stop');
  expect(more).toEqual([]);
});

test('a refusal names the device that plays already', async () => {
  const error = {
    code: 'PLAYBACK_CONFLICT',
    message: 'Busy',
    details: { device: 'Salon', profile: 1 },
  };
  world.backend.server.disturb(START, { answer: jsonAnswer({ error }, 409) });
  // The promise is kept, so that both expectations look at the same single request.
  const asked = providers.read(playbackLeaseApiProvider).startMainLease();
  await expect(asked).rejects.toThrow(PlaybackConflictException);
  // The backend sent the number 1 as profile; what isn't text is dropped, not converted.
  await expect(asked).rejects.toMatchObject({ device: 'Salon', profile: undefined });
});
