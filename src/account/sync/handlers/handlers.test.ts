/*
 * Drives the sync handlers through a small world of one backend and one device. The tests change
 * records in the backend as another device would, let the device sync, and then look into its
 * repositories. A plain sync brings the changes alone, while one after a restart of the backend
 * brings a snapshot, in which a missing record counts as removed unless it has yet to be sent.
 * World and device are made anew for each test, so nothing is carried from one to the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { reportHandledError } from '../../../core/reporting/report_handled_error.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import { keyValueStoreProvider } from '../../../core/storage/key_value_store.ts';
import { liveGroupPreferencesRepositoryProvider } from '../../../live/groups/live_group_preferences_repository.ts';
import { liveHistoryRepositoryProvider } from '../../../live/history/live_history_repository.ts';
import { sourcesRepositoryProvider } from '../../../sources/store/sources_repository.ts';
import { sourceOf } from '../../../sources/testing/source_of.ts';
import { epgBindingRepositoryProvider } from '../../../watch_state/epg_binding_repository.ts';
import { favoritesRepositoryProvider } from '../../../watch_state/favorites_repository.ts';
import { playbackProgressRepositoryProvider } from '../../../watch_state/playback_progress_repository.ts';
import { favoriteOf, progressOf } from '../../../watch_state/testing/records.ts';
import { onboardingProgressProvider } from '../../onboarding/onboarding_progress_notifier.ts';
import { createSyncWorld, type SyncDevice, type SyncWorld } from '../testing/sync_world.ts';

// With the spy option the function still does its work and its calls are recorded as well, which
// the last test needs to count the reports.
vi.mock(import('../../../core/reporting/report_handled_error.ts'), { spy: true });

type Json = Readonly<Record<string, unknown>>;

const scope = { accountId: 'user-1', profileId: 'anna' };
const film = (id: string) => ({ provider: 'tmdb', media_type: 'movie', content_id: id });

let world: SyncWorld;
let device: SyncDevice;

beforeEach(async () => {
  world = await createSyncWorld();
  device = await world.startDevice();
});
afterEach(() => world.end());

/** Another device changes a record; without data it deletes it. */
function change(kind: string, identity: Json, data?: Json): void {
  // The first test finds this origin again as the originDevice of the progress record.
  world.backend.account.records.put('anna', { kind, identity, data, originDevice: 'phone' });
}

/** The backend can't tell what changed, so the device reads all there is. */
async function syncAnew(): Promise<void> {
  world.backend.sync.restart();
  await device.sync();
}

test('a title keeps its picture and its source, and takes over how far it was watched', async () => {
  const progress = device.app.read(playbackProgressRepositoryProvider);
  const favorites = device.app.read(favoritesRepositoryProvider);
  const snapshot = { title: 'Film', provider: 'tmdb', mediaType: 'movie', poster: 'p' };
  await progress.store(scope, [progressOf('1', { snapshot, lastSourceId: 's1' })]);
  await favorites.store(scope, [favoriteOf('1', { snapshot, syncState: 'synced' })]);
  // The change has neither a picture nor a source id, so both must come from the stored record.
  // Its 60 seconds are expected as 60_000 milliseconds.
  change('progress', film('1'), { position_seconds: 60, last_source_name: 'Salon' });
  change('favorite', film('1'), {});
  await device.sync();
  expect(await progress.findByIdentity(progressOf('1').identity)).toMatchObject({
    positionMs: 60_000,
    snapshot,
    lastSourceId: 's1',
    lastSourceName: 'Salon',
    originDevice: 'phone',
  });
  // The favorite is part of the snapshot too, so it is written a second time and must not lose its
  // picture on the way.
  await syncAnew();
  expect(await favorites.findStored(favoriteOf('1'))).toMatchObject({ snapshot });
});

test('an episode goes alone, and what a snapshot does not hold goes too', async () => {
  const progress = device.app.read(playbackProgressRepositoryProvider);
  const show = { provider: 'tmdb', media_type: 'episode', content_id: '1399' };
  const episode = (number: number) => ({ ...show, season_number: 1, episode_number: number });
  for (const number of [1, 2, 3]) change('progress', episode(number), { position_seconds: 9 });
  await device.sync();
  // A deletion that names season 1 and episode 2. Episodes 1 and 3 share the show's content id and
  // must stay.
  change('progress', episode(2));
  await device.sync();
  const left = async () =>
    (await progress.listStored(scope))
      .map(({ identity }) => `${identity.episodeNumber}`)
      .toSorted();
  expect(await left()).toEqual(['1', '3']);

  // Put straight into the repository, with no change waiting to be sent. The snapshot doesn't have
  // it, so it must go, while the two episodes are still listed by the backend.
  await progress.store(scope, [progressOf('unknown to the backend')]);
  await syncAnew();
  expect(await left()).toEqual(['1', '3']);
});

test('settings follow the profile, and one that is gone is back at its default', async () => {
  const settings = () => device.app.read(appSettingsProvider.future);
  change('setting', { field_key: 'locale_override' }, { value: 'fr' });
  change('setting', { field_key: 'show_adult_content' }, { value: true });
  // A number is no way to fit a video, so 'fit' is expected below. Neither this value nor the
  // unknown key after it may keep the other settings from being applied.
  change('setting', { field_key: 'default_video_fit' }, { value: 7 });
  change('setting', { field_key: 'of_tomorrow' }, { value: true });
  change('account_flag', { flag_key: 'user_agent' }, { value: ' Lamp ' });
  await device.sync();
  // Asked repeatedly, since the settings may show the new values only some time after the sync is
  // done.
  await vi.waitFor(async () => expect(await settings()).toMatchObject({ localeOverride: 'fr' }));
  expect(await settings()).toMatchObject({
    showAdultContent: true,
    defaultVideoFit: 'fit',
    userAgent: 'Lamp',
  });
  // Deleted before the snapshot is read, so the language is simply missing from it and has to fall
  // back to undefined. The adult content setting is still sent and stays true.
  change('setting', { field_key: 'locale_override' });
  await syncAnew();
  await vi.waitFor(async () =>
    expect(await settings()).toMatchObject({ localeOverride: undefined, showAdultContent: true }),
  );
});

test('the last channels of other devices are remembered with what is known of them here', async () => {
  const history = device.app.read(liveHistoryRepositoryProvider);
  const news = { channelId: 's1:news', channelName: 'News', sourceId: 's1', logoUrl: 'logo' };
  await history.saveLastChannel(news);
  await history.addZapHistoryEntry(news);
  // The channel was saved on this device, and a sync must leave it whole, with the logo.
  await device.sync();
  expect(await history.loadLastChannel()).toEqual(expect.objectContaining(news));
  expect(await history.loadZapHistory()).toEqual([expect.objectContaining(news)]);

  // One minute ahead of now, which makes 's2:one' later than the news channel saved a moment ago
  // and so the last channel across both sources.
  const later = new Date(Date.now() + 60_000).toISOString();
  change('live_last_channel', { source_id: 's2' }, { channel_id: 's2:one', watched_at: later });
  // No watched_at is sent, so the handler falls back to the time of the change. One is therefore
  // expected before News.
  change('zap_history', { source_id: 's2', channel_id: 's2:one' }, { channel_name: 'One' });
  await device.sync();
  expect(await history.loadLastChannel()).toEqual(
    expect.objectContaining({ channelId: 's2:one', sourceId: 's2' }),
  );
  expect((await history.loadZapHistory()).map(({ channelName }) => channelName)).toEqual([
    'One',
    'News',
  ]);
  // Last channels are kept for each source. With that of 's2' gone, the one of 's1' is the last
  // again.
  change('live_last_channel', { source_id: 's2' });
  change('zap_history', { source_id: 's2', channel_id: 's2:one' });
  await syncAnew();
  expect(await history.loadLastChannel()).toMatchObject({ channelId: 's1:news' });
  expect(await history.loadZapHistory()).toHaveLength(1);
});

test('a guide binding that never left this device survives a snapshot', async () => {
  const bindings = device.app.read(epgBindingRepositoryProvider);
  const bound = async () => [...(await bindings.bindingsByChannel()).keys()].toSorted();
  // Bound without a source id, unlike the bindings of the backend. The snapshot lacks it, and it
  // must stay all the same.
  await bindings.setBinding({ channelId: 'own', guideId: 'g', guideChannelKey: 'own' });
  change('epg_binding', { source_id: 's1', channel_id: 'a' }, { epg_channel_id: 'a.fr' });
  change('epg_binding', { source_id: 's1', channel_id: 'b' }, { epg_channel_id: 'b.fr' });
  // Without a guide channel there is nothing to bind, so 'c' is not among the expected keys.
  change('epg_binding', { source_id: 's1', channel_id: 'c' }, {});
  await device.sync();
  expect(await bound()).toEqual(['a', 'b', 'own']);
  change('epg_binding', { source_id: 's1', channel_id: 'b' });
  await syncAnew();
  expect(await bound()).toEqual(['a', 'own']);
});

test('a source is told about when it is reached in another way, and keeps what was found out', async () => {
  const sources = device.app.read(sourcesRepositoryProvider);
  const told: string[] = [];
  // Listens before the first sync, because the test compares the whole list of events, the two
  // creations included.
  sources.changes.listen(({ type, sourceId }) => told.push(`${type} ${sourceId}`));
  const panel = { name: 'Panel', source_type: 'xtream', config_values: { port: 80 } };
  change('source', { source_id: 's1' }, panel);
  change('source', { source_id: 's2' }, panel);
  await device.sync();
  // The channel count is known to this device alone. The next change from the backend doesn't
  // mention it, and 12 must still be there afterwards.
  await sources.updateRuntimeState('s1', () => sourceOf('s1', { channelCount: 12 }));
  change('source', { source_id: 's1' }, { ...panel, name: 'Living room' });
  await device.sync();
  expect(await sources.findById('s1')).toMatchObject({
    name: 'Living room',
    configValues: { port: '80' },
    channelCount: 12,
  });
  change('source', { source_id: 's1' }, { ...panel, is_active: true });
  await device.sync();
  change('source', { source_id: 's1' }, { ...panel, epg_url: 'http://g.test' });
  change('source', { source_id: 's2' });
  // This source has yet to be sent, so the snapshot can't contain it. It must not be taken for one
  // that was deleted elsewhere.
  await sources.mutateRecords((records) => [
    ...records,
    sourceOf('never sent', { syncState: 'pendingUpsert' }),
  ]);
  await syncAnew();
  expect((await sources.listSources()).map(({ id }) => id).toSorted()).toEqual([
    'never sent',
    's1',
  ]);
  // The handler lists the changes of taken records ahead of those of gone ones, so the deletion of
  // 's2' comes last.
  expect(told).toEqual(['created s1', 'created s2', 'updated s1', 'updated s1', 'deleted s2']);
});

test('what can not be read keeps nothing else from this device', async () => {
  const groups = device.app.read(liveGroupPreferencesRepositoryProvider);
  const key = 'live.groupPreferences.v1.user-1.anna.s1';
  // Stored text that breaks off in the middle of its JSON. The preferences that arrive for 's1'
  // have to replace it rather than fail on it.
  await device.app.read(keyValueStoreProvider).writeStoredString(key, '{"new');
  change('favorite', { ...film('1'), provider: 7 }, {});
  change('live_group', { source_id: 's1' }, { preferences: { news: false } });
  change('progress', film('2'), { position_seconds: 'half' });
  change('account_flag', { flag_key: 'onboarding_progress' }, { value: { flowPath: 'none' } });
  // A good favorite after a bad one of the same kind: it must be stored although the other was
  // passed over.
  change('favorite', film('3'), {});
  await device.sync();
  expect(await groups.visibilityMap('s1')).toEqual(new Map([['news', false]]));
  const favorites = await device.app.read(favoritesRepositoryProvider).listFavorites();
  expect(favorites.map(({ contentId }) => contentId)).toEqual(['3']);
  const messages = vi.mocked(reportHandledError).mock.calls.map(([, details]) => details?.message);
  // settleChanges reports a change with this message when reading it throws. A change that is read
  // as undefined is dropped without a report and doesn't count here.
  expect(messages.filter((message) => message === 'Failed to apply a sync change')).toHaveLength(2);
  // Whoever is through the first steps stays so.
  expect(await device.app.read(onboardingProgressProvider.future)).toMatchObject({
    flowPath: 'signIn',
    completed: true,
  });
});
