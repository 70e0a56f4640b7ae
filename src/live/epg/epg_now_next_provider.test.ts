/*
 * Follows how often the guide is read for a list of channels, with a clock that the test moves.
 * The repository's read is replaced by a spy, so only the calls and their times count, not
 * programmes.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { EpgGuide } from '../../core/settings/epg_guide.ts';
import { channelOf } from '../catalog/testing/channels.ts';
import { createLiveWorld, type LiveWorld } from '../testing/live_world.ts';
import {
  epgNowNextForChannelsProvider,
  invalidateGuideProviders,
} from './epg_now_next_provider.ts';
import { epgRepositoryProvider } from './epg_repository.ts';

const MINUTE_MS = 60_000;

let world: LiveWorld;
beforeEach(async () => {
  world = await createLiveWorld();
});
afterEach(() => world.end());

test('a list that is shown is read every minute, by all who show it at once, and no other', async () => {
  const { providers, time } = world;
  const reads = vi
    .spyOn(providers.read(epgRepositoryProvider), 'nowNextForChannels')
    .mockResolvedValue(new Map());
  // Each call makes new channel objects, so the single read further down shows that equal lists
  // share one provider.
  const list = () => epgNowNextForChannelsProvider([channelOf('One'), channelOf('Two')]);
  await providers.read(list().future);
  // Without a guide there is nothing to read.
  expect(reads).not.toHaveBeenCalled();

  const guide = EpgGuide.custom({ id: 'usr_1', url: 'http://guide.test/' });
  await providers.read(appSettingsProvider.notifier).save({ epgGuides: [guide] });
  const ends = [list(), list()].map((one) => providers.listen(one, () => undefined));
  await vi.waitFor(() => expect(reads).toHaveBeenCalledTimes(1));
  await time.pass(2 * MINUTE_MS);
  // The third argument is the time of the read: with the clock at minute 2, the reads were 2, 1
  // and 0 minutes ago.
  expect(reads.mock.calls.map(([, , now]) => now)).toEqual(
    [2, 1, 0].map((minutes) => new Date(time.now.getTime() - minutes * MINUTE_MS)),
  );
  // The fourth read comes from this alone, as no time passes.
  invalidateGuideProviders(providers);
  await time.pass(0);
  expect(reads).toHaveBeenCalledTimes(4);

  // Once both listeners are gone, ten minutes bring no further read and the provider itself is
  // dropped.
  for (const end of ends) end();
  await time.pass(10 * MINUTE_MS);
  expect(reads).toHaveBeenCalledTimes(4);
  expect(providers.exists(list())).toBe(false);
});
