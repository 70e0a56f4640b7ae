import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createHost, type RunningHost } from '../../../host/create_host.ts';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { type BackendPartner, startBackend } from '../../../test/world/backend/backend.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { apiClientProvider } from '../../app/backend/api_client_provider.ts';
import { hostProvider } from '../../app/environment/host_provider.ts';
import {
  EmptyIdentifierError,
  PlaybackConflictException,
} from '../../app/errors/value_validation_errors.ts';
import type { Host } from '../../platform/host/host.ts';
import { override, provider, ProviderContainer } from '../../platform/providers/providers.ts';
import { playbackLeaseApiProvider } from './playback_lease_api.ts';
import { playbackLeaseClientProvider } from './playback_lease_client.ts';

const START = '/v1/playback/lease/start';

let folder: string;
let backend: BackendPartner;
let host: RunningHost;
let providers: ProviderContainer;

beforeEach(async () => {
  // The tokens of a test don't belong in the key ring of whoever runs it.
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/nowhere');
  folder = await mkdtemp(join(tmpdir(), 'orvy-leases-'));
  backend = startBackend(await StandInServer.start());
  host = await createHost({ dataFolder: folder, backend: backend.url });
  const hostOverride = override(
    hostProvider,
    provider<Host>(() => host),
  );
  providers = new ProviderContainer({ overrides: [hostOverride] });
  const client = providers.read(apiClientProvider);
  await client.setTokens(client.parseTokens({ ...backend.sessions.start() }));
});

afterEach(async () => {
  vi.unstubAllEnvs();
  await host.close();
  await backend.server.close();
  await rm(folder, { recursive: true, force: true });
});

test('a lease is asked for its source, and given back by its id', async () => {
  backend.server
    .serve(START, backend.sessions.guard(jsonAnswer({ lease_id: 'a/b', expires_at: null })))
    .serve(/\/stop$/, backend.sessions.guard({ status: 204 }));
  const lease = await providers.read(playbackLeaseApiProvider).startMainLease(' s1 ');
  const client = providers.read(playbackLeaseClientProvider);
  await client.stop(lease.leaseId);
  await expect(client.stop(' ')).rejects.toThrow(EmptyIdentifierError);

  const [start, stop, ...more] = backend.server.requests;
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
  backend.server.serve(START, jsonAnswer({ error }, 409));
  const asked = providers.read(playbackLeaseApiProvider).startMainLease();
  await expect(asked).rejects.toThrow(PlaybackConflictException);
  await expect(asked).rejects.toMatchObject({ device: 'Salon', profile: undefined });
});
