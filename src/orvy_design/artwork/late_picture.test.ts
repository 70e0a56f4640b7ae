/*
 * Checks how pictures that didn't load are asked for again later, with a real temporary host and
 * server but a clock that the tests move. Listening to the provider starts a wait; when it has
 * passed, the host requests the picture. The waits are compared exactly, so each step first polls
 * for the pending timer and then lets that time pass.
 */
import { expect, onTestFinished, test } from 'vitest';
import { startTemporaryHost } from '../../../test/temporary_host.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { latePictureProvider } from './late_picture.ts';

const SILENCE = { hangUp: true };
const PICTURE = { status: 200, body: '<svg xmlns="http://www.w3.org/2000/svg"/>' };

async function start() {
  const device = await startTemporaryHost();
  const server = await StandInServer.start();
  const time = new FakeTime();
  const overrides = [overrideValue(hostProvider, device.host), ...time.overrides];
  const container = new ProviderContainer({ overrides });
  // The container goes first, so that nothing in it still uses the server or the host when they
  // close.
  onTestFinished(async () => {
    container.dispose();
    await server.close();
    await device.end();
  });
  return { host: device.host, server, time, container };
}

// Each trouble hits one request. The silent server hangs up twice and delivers at the third
// request, so the picture is there; the other hangs up once and then answers 404, which ends the
// attempts.
test.each([
  ['silent', [SILENCE, SILENCE], PICTURE, true, 3],
  ['gone', [SILENCE], { status: 404 }, false, 2],
])('a picture of a server that was %s', async (_, troubles, answer, isThere, requests) => {
  const { server, time, container } = await start();
  server.serve('/a.svg', answer);
  for (const trouble of troubles) server.disturb('/a.svg', { ...trouble, times: 1 });
  const picture = latePictureProvider(`${server.origin}/a.svg`);
  container.listen(picture, () => undefined);
  for (let asked = 1; asked <= requests; asked++) {
    // The wait doubles: 15, 30, then 60 seconds. The request for a round is made only after its
    // wait, so one fewer has arrived before it.
    await expect.poll(() => time.delaysMs).toEqual([15_000 * 2 ** (asked - 1)]);
    expect(server.requests).toHaveLength(asked - 1);
    await time.pass(15_000 * 2 ** (asked - 1));
  }
  await expect.poll(() => container.read(picture).isLoading).toBe(false);
  expect(container.read(picture).value).toBe(isThere);
  expect(time.delaysMs).toEqual([]);
});

test('the pictures of a silent server keep no other one waiting, and those that nobody wants any more are left out', async () => {
  const { host, server, time, container } = await start();
  // Requests for the late pictures stay unanswered until letIn is called. The dot in the pattern
  // stands for the slash of the path.
  const letIn = server.serve('/shown.svg', PICTURE).holdBack(/^.late/);
  const follow = (name: string) =>
    container.listen(latePictureProvider(`${server.origin}/${name}.svg`), () => undefined);
  // More than the host loads at a time.
  const leave = Array.from({ length: 12 }, (_, number) => follow(`late${number}`));
  await expect.poll(() => time.delaysMs).toHaveLength(12);
  await time.pass(15_000);
  await expect.poll(() => server.requests).not.toEqual([]);
  // This finishes while the late pictures are still held back, which shows that they don't block
  // one that is wanted now.
  await host.images.prefetch({ url: `${server.origin}/shown.svg` });

  // With the twelve given up, the timer of "next" is the only one left.
  for (const end of leave) end();
  follow('next');
  await expect.poll(() => time.delaysMs).toEqual([15_000]);
  await time.pass(15_000);
  letIn();
  await expect.poll(() => server.requestsTo('/next.svg')).toHaveLength(1);
  // Of the twelve late pictures just one ever reached the server. The others were still queued
  // when their listeners ended, and were dropped.
  expect(server.requestsTo(/^.late/)).toHaveLength(1);
});
