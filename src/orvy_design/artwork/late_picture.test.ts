import { expect, onTestFinished, test } from 'vitest';
import { startTemporaryHost } from '../../../test/temporary_host.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { latePictureProvider } from './late_picture.ts';

const SILENCE = { hangUp: true };

test.each([
  [
    'silent',
    [SILENCE, SILENCE],
    { status: 200, body: '<svg xmlns="http://www.w3.org/2000/svg"/>' },
    true,
    3,
  ],
  ['gone', [SILENCE], { status: 404 }, false, 2],
])('a picture of a server that was %s', async (_, troubles, answer, isThere, requests) => {
  const device = await startTemporaryHost();
  const server = await StandInServer.start();
  const time = new FakeTime();
  const overrides = [overrideValue(hostProvider, device.host), ...time.overrides];
  const container = new ProviderContainer({ overrides });
  onTestFinished(async () => {
    container.dispose();
    await server.close();
    await device.end();
  });
  server.serve('/a.svg', answer);
  for (const trouble of troubles) server.disturb('/a.svg', { ...trouble, times: 1 });
  const picture = latePictureProvider(`${server.origin}/a.svg`);
  container.listen(picture, () => undefined);
  for (let asked = 1; asked <= requests; asked++) {
    await expect.poll(() => time.delaysMs).toEqual([15_000 * 2 ** (asked - 1)]);
    expect(server.requests).toHaveLength(asked - 1);
    await time.pass(15_000 * 2 ** (asked - 1));
  }
  await expect.poll(() => container.read(picture).isLoading).toBe(false);
  expect(container.read(picture).value).toBe(isThere);
  expect(time.delaysMs).toEqual([]);
});
