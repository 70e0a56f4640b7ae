import { afterEach, beforeEach, expect, test } from 'vitest';
import { jsonAnswer } from '../../test/world/backend/answers.ts';
import { type BackendPartner, startBackend } from '../../test/world/backend/backend.ts';
import { StandInServer } from '../../test/world/stand_in_server.ts';
import { backendUrlProvider } from '../core/backend/backend_url.ts';
import { signedInSessionProvider } from '../core/session/account_session.ts';
import { AuthTokens } from '../core/session/auth_tokens.ts';
import { secureTokenStoreProvider } from '../core/session/secure_token_store.ts';
import { sessionOf } from '../core/session/testing/session_of.ts';
import { asyncProvider, override } from '../platform/providers/providers.ts';
import { createIndexingWorld, type IndexingWorld } from './testing/indexing_world.ts';

const DEVICES = '/v1/sync/devices';

let backend: BackendPartner;
let world: IndexingWorld;

beforeEach(async () => {
  backend = startBackend(await StandInServer.start());
  const { sessions, url } = backend;
  world = await createIndexingWorld([
    override(
      backendUrlProvider,
      asyncProvider(() => url),
    ),
    override(
      signedInSessionProvider,
      asyncProvider(() => sessionOf('anna')),
    ),
  ]);
  const { access_token: access, refresh_token: refresh } = sessions.start();
  const tokens = new AuthTokens(access, refresh, 'Bearer', new Date('2100-01-01T00:00:00Z'));
  await world.providers.read(secureTokenStoreProvider).saveTokens(tokens);
  await world.addPanel('s1');
  await world.coordinator.syncNow('s1');
});

afterEach(async () => {
  await world.end();
  await backend.server.close();
});

const answerWith = (playbacks: readonly unknown[]) => jsonAnswer({ active_playbacks: playbacks });
/**
 * Here current is the text 'true'. Only the boolean counts as this device, so this entry stands
 * for another one.
 */
const elsewhere = { source_id: 's1', device_id: 'tv', current: 'true' };

// The last column tells how many runs the forced sync makes at once. In the first row the 7 and
// the empty source_id are skipped, and the valid entry still counts. In the last row the numeric
// device_name spoils the whole answer, so even the valid entry before it holds nothing back.
test.each([
  ['another device plays it', [7, { source_id: '' }, elsewhere], 0],
  ['only this device is said to play it', [{ ...elsewhere, current: true }], 1],
  ['another source is played', [{ ...elsewhere, source_id: 's2' }], 1],
  ['the answer is damaged', [elsewhere, { source_id: 's2', device_name: 7 }], 1],
])('a panel waits only while another device plays it: %s', async (_, active, runs) => {
  const isOver = backend.server.disturb(DEVICES, { answer: answerWith(active) });
  await world.coordinator.syncNow('s1', { force: true });
  expect(world.runs()).toBe(1 + runs);
  // A panel that was held back must now get its run within a minute, and one that has run must not
  // run again: 1 + 0 and 1 + 1 both end at 2.
  isOver();
  await world.time.pass(60_000);
  await world.coordinator.idle();
  expect(world.runs()).toBe(2);
});

test('a backend that does not answer holds nothing up for longer than ten seconds', async () => {
  backend.server.disturb(DEVICES, { answer: answerWith([elsewhere]), delayMs: 2000 });
  const sync = world.coordinator.syncNow('s1', { force: true });
  // Once the request has arrived, the time limit is running too. Time moved on earlier could pass
  // before the limit began.
  await expect.poll(() => backend.server.requestsTo(DEVICES)).toHaveLength(1);
  await world.time.pass(10_000);
  await sync;
  expect(world.runs()).toBe(2);
});
