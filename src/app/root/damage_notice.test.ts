/*
 * Writes two letters over one stored file between two starts of the app, then expects exactly one
 * notice, named after the part that was lost. The case table pairs each file with the notice it
 * must lead to.
 */
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { startAccountWorld } from '../../account/testing/account_world.ts';
import { AppCore } from '../../account/testing/app_core.ts';
import { appNotificationsProvider } from '../../core/notifications/app_notification_queue.ts';
import { damageNoticeProvider } from './damage_notice.ts';

test.each([
  ['preferences.jsonl', 'settings'],
  ['secrets.json', 'passwords'],
])('that %s could not be read is told in the app, once', async (file, lost) => {
  const { app, backend, dataFolder } = await startAccountWorld();
  await app.stop();
  const printed = vi.spyOn(console, 'error').mockReturnValue();
  await writeFile(join(dataFolder, file), 'PK');
  const next = await AppCore.start({ dataFolder, backend });
  const { providers, host } = next;
  // The provider has no value of its own; listening builds it, and building it sets off the
  // notices.
  providers.listen(damageNoticeProvider, () => undefined);
  const shown = () => providers.read(appNotificationsProvider).map(({ id }) => id);
  await vi.waitFor(() => expect(shown()).toEqual([`${lost}-damaged`]));
  // The damage can be taken once. The notice has used it up, so asking again answers false, as
  // does the part that was never damaged.
  expect(await host.preferences.takeDamage()).toBe(false);
  expect(await host.secrets.takeDamage()).toBe(false);
  await next.stop();
  printed.mockRestore();
});
