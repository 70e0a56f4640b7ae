/*
 * Checks how live channels are chosen, listed, searched, starred and kept, by running the real
 * providers in a small live world. A test usually indexes channels for a source, changes
 * favourites, history, settings or profile, and then reads a provider or listens to one. Indexing
 * a source again replaces what it had, which is how channels vanish or move here. The helpers work
 * on the shared world, which is made anew before a test, and time moves on by its clock where
 * favourites or caches depend on it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { platformLocaleProvider } from '../../core/environment/platform_locale.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { type AsyncProvider, overrideValue } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { pendingSyncsProvider } from '../../sources/progress/pending_syncs.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { favoriteOf } from '../../watch_state/testing/records.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { liveSourceIdsProvider } from '../catalog/live_source_ids.ts';
import { channelOf } from '../catalog/testing/channels.ts';
import { liveCatalogIndexProvider } from '../groups/live_catalog_index_provider.ts';
import {
  setLiveGroupOrderProvider,
  setLiveGroupVisibilityProvider,
} from '../groups/live_group_preferences.ts';
import { liveHistoryRepositoryProvider } from '../history/live_history_repository.ts';
import { createLiveWorld, type LiveWorld } from '../testing/live_world.ts';
import { currentLiveChannelProvider } from './current_live_channel.ts';
import {
  favoriteChannelIdsProvider,
  favoriteLiveChannelsProvider,
  storedFavoriteIdsProvider,
} from './favorite_live_channels.ts';
import { liveCatalogWarmupProvider } from './live_catalog_warmup.ts';
import { liveChannelSearchProvider } from './live_channel_search.ts';
import { liveGroupChannelsProvider } from './live_group_channels.ts';
import { liveStartChannelProvider } from './live_start_channel.ts';
import { nameKeptChannels } from './name_kept_channels.ts';
import { recentLiveChannelsProvider } from './recent_live_channels.ts';
import { toggleLiveChannelFavorite } from './toggle_live_channel_favorite.ts';

/**
 * Reassigned by the tests that need another device locale, so the helpers read it at the time of
 * the call instead of holding on to its providers.
 */
let world: LiveWorld;
beforeEach(async () => {
  world = await createLiveWorld();
});
// Ends whichever world is current. A test that swaps it must therefore end the first one itself.
afterEach(() => world.end());

const namesOf = async (channels: AsyncProvider<readonly LiveChannel[]>) =>
  (await world.providers.read(channels.future)).map(({ name }) => name);

const startChannel = async () =>
  (await world.providers.read(liveStartChannelProvider.future))?.name;

/**
 * The id is put together the way the test channels of source s1 get theirs, so a name alone is
 * enough to point at an indexed channel.
 */
const rememberLast = (name: string) =>
  world.providers
    .read(liveHistoryRepositoryProvider)
    .saveLastChannel({ channelId: `s1:${name}`, channelName: name });

async function addFavorite(name: string): Promise<void> {
  await world.providers
    .read(favoritesRepositoryProvider)
    .toggle(favoriteOf(`s1:${name}`, { mediaType: 'live' }));
}

/**
 * Hides by default; passing true shows the group again. It concerns source s1 alone, so a group of
 * the same key in another source stays visible.
 */
const hideGroup = (groupKey: string, visible = false) =>
  world.providers.read(setLiveGroupVisibilityProvider)({ sourceId: 's1', groupKey, visible });

test('live channels come from active sources that can have them', async () => {
  expect(await startChannel()).toBeUndefined();
  const sources = world.providers.read(sourcesRepositoryProvider);
  await sources.upsertSource(sourceOf('addon', { type: 'stremio' }));
  await sources.upsertSource(sourceOf('off', { isActive: false }));
  // A source with no channels at all still counts. The add-on drops out for its type and the other
  // one for being inactive.
  await world.index('s1', []);
  expect(await world.providers.read(liveSourceIdsProvider.future)).toEqual(['s1']);
});

test('live TV starts with the last channel, else a favourite, else one of the first group', async () => {
  // Numbers 0 to 7 are for adults and 8 to 16 are not. With adult content off, the eight that are
  // tried all fail, and the nine good ones behind them are not reached.
  const inA = Array.from({ length: 17 }, (_, channelNumber) => ({
    groupName: 'A',
    channelNumber,
    isAdult: channelNumber < 8,
  }));
  await world.index('s1', [
    ...inA,
    channelOf('##### B #####', { groupName: 'B', channelNumber: 0 }),
    channelOf('first of B', { groupName: 'B', channelNumber: 1 }),
    channelOf('favourite', { groupName: 'B' }),
    channelOf('last', { groupName: 'B', isAdult: true }),
  ]);
  // Only the first eight of the first group are tried.
  expect(await startChannel()).toBeUndefined();
  await hideGroup('A');
  // The heading has the lower number, 0, but cannot be played, so number 1 is the first real
  // channel.
  expect(await startChannel()).toBe('first of B');
  await addFavorite('favourite');
  await rememberLast('last');
  // The last channel would come first, but it is marked for adults and these are still off, so the
  // favourite is next in line.
  expect(await startChannel()).toBe('favourite');
  await hideGroup('B');
  const settings = world.providers.read(appSettingsProvider.notifier);
  await settings.save({ showAdultContent: true }, { pushRemote: false });
  // Both groups are hidden by now. The last channel starts even so, once its adult mark no longer
  // holds it back.
  expect(await startChannel()).toBe('last');
});

/** A panel numbers its channels, and each group begins with its heading. */
const panel = (...groups: readonly (readonly [groupName: string, first: string])[]) =>
  groups.flatMap(([groupName, first], place) => [
    channelOf(`##### ${groupName} #####`, { groupName, channelNumber: 10 * place + 1 }),
    channelOf(first, { groupName, channelNumber: 10 * place + 2 }),
  ]);

test('who watches for the first time begins at home, as the source lists it', async () => {
  const settings = world.providers.read(appSettingsProvider.notifier);
  // A source that has nothing to show must not keep the search for a start channel from going on
  // to s1.
  await world.index('unread', []);
  await world.index(
    's1',
    panel(
      ['[CA] Français', 'Radio-Canada'],
      ['[FR] XXX', 'Night'],
      ['[FR] Généralistes', 'TF1'],
      ['[FR] Cinéma', 'OCS'],
      ['[UK] News', 'BBC News'],
      ['[NO] Norge', 'NRK1'],
      ['[AF] Backup', 'Canal+ Sport 1'],
    ),
  );
  const startIn = async (preferredAudioLanguageCode: string | undefined) => {
    await settings.save({ preferredAudioLanguageCode });
    return startChannel();
  };
  // With adult content on, the setting does not rule out "[FR] XXX", which is listed ahead of the
  // other French groups. TF1 is still expected, so a first start has to pass over such a group by
  // itself.
  await settings.save({ showAdultContent: true });
  expect(await startIn('fr')).toBe('TF1');
  expect(await startIn('nb')).toBe('NRK1');
  // Nothing is in Finnish: the first one of the list.
  expect(await startIn('fi')).toBe('Canal+ Sport 1');
  await settings.save({ localeOverride: 'fr' });
  // The audio language is unset again, so the language of the app decides. Had Finnish stayed in
  // force, the answer would be "Canal+ Sport 1" as before.
  expect(await startIn(undefined)).toBe('TF1');
  await hideGroup('[FR] Généralistes');
  expect(await startChannel()).toBe('OCS');
  await hideGroup('[FR] Cinéma');
  // With both groups of France hidden, French from Canada still comes before groups in other
  // languages.
  expect(await startChannel()).toBe('Radio-Canada');
  // The playlist below has what the panel above lacks, and its channels have no numbers.
  const groupName = 'France';
  await world.index('s2', [
    channelOf('M6', { sourceId: 's2', groupName }),
    channelOf('Arte', { sourceId: 's2', groupName }),
  ]);
  // Without numbers the order of indexing counts: M6 was given before Arte. France in the second
  // source also beats the Canadian group of the first.
  expect(await startChannel()).toBe('M6');
  await hideGroup('[FR] Cinéma', true);
  // Both sources now have a visible French group for France, and the one of s1 is preferred.
  expect(await startChannel()).toBe('OCS');
  await world.providers.read(setLiveGroupOrderProvider)({
    sourceId: 's1',
    groupKeys: ['[UK] News', '[FR] Cinéma'],
  });
  // An order that the viewer has set outweighs the language: the British group was put first, so
  // it wins although the app is in French.
  expect(await startChannel()).toBe('BBC News');
});

test('who set Orvy to English begins at home all the same, and at English channels only where nothing is', async () => {
  // The world from the setup has no German device locale, and the override has to be there when a
  // world is created.
  await world.end();
  world = await createLiveWorld([overrideValue(platformLocaleProvider, new Intl.Locale('de'))]);
  await world.providers.read(appSettingsProvider.notifier).save({ localeOverride: 'en' });
  const abroad = panel(['AL| ALBANIA', 'Top Channel'], ['UK| GENERAL', 'BBC One']);
  await world.index('s1', abroad);
  // Nothing is German yet, so English, the language of the app, decides. Albania is listed first
  // but matches neither.
  expect(await startChannel()).toBe('BBC One');
  await world.index('s1', [...abroad, ...panel(['DE| ALLGEMEIN', 'Das Erste'])]);
  // As soon as a German group exists, the device's home beats the language chosen for the app.
  expect(await startChannel()).toBe('Das Erste');
});

// The American groups are indexed ahead of the European ones, so en-GB and pt-PT pass only if the
// country counts for more than the order. No group is named for Australia, and en-AU is expected
// to get the American channel.
test.each([
  ['en-GB', 'BBC One'],
  ['pt-PT', 'RTP 1'],
  ['pt-BR', 'Globo'],
  // Many of them are British.
  ['en-US', 'ABC'],
  ['en-AU', 'ABC'],
])('of several homes of a language a device set to %s begins at %s', async (device, first) => {
  await world.end();
  world = await createLiveWorld([overrideValue(platformLocaleProvider, new Intl.Locale(device))]);
  const american = panel(['US| GENERAL', 'ABC'], ['BR| GERAL', 'Globo']);
  await world.index('s1', [
    ...american,
    ...panel(['UK| GENERAL', 'BBC One'], ['PT| GERAL', 'RTP 1']),
  ]);
  expect(await startChannel()).toBe(first);
});

test('a playlist by topics begins with its first group, whatever countries it also has', async () => {
  await world.providers
    .read(appSettingsProvider.notifier)
    .save({ preferredAudioLanguageCode: 'de' });
  const groups = ['Kinder', 'Österreich', 'Allgemein', 'Nachrichten'];
  const channels = groups.map((groupName) => channelOf(`in ${groupName}`, { groupName }));
  await world.index('s1', channels);
  // Österreich speaks the wanted language too, and Allgemein was indexed third. The topic is still
  // expected, so one country among topics does not decide the start.
  expect(await startChannel()).toBe('in Allgemein');
  await world.index('s1', [...channels, channelOf('in Germany', { groupName: 'Germany' })]);
  // Germany itself does decide it, though it was added at the end.
  expect(await startChannel()).toBe('in Germany');
});

test('a channel that only its group tells to be for adults starts by itself once they are shown', async () => {
  const night = { groupName: 'Night', isAdult: true };
  // Two of the three channels are marked for adults and the remembered one is not. If it is held
  // back, that can only come from its group.
  await world.index('s1', [channelOf('last', { ...night, isAdult: false }), night, night]);
  await rememberLast('last');
  expect(await startChannel()).toBeUndefined();
  await world.providers.read(appSettingsProvider.notifier).save({ showAdultContent: true });
  expect(await startChannel()).toBe('last');
});

test('the channel to start follows the profile and the catalogue', async () => {
  await world.index('s1', [channelOf('a'), channelOf('b')]);
  await rememberLast('b');
  let seen: unknown;
  // Keeps the provider listened to, so the changes below must reach it without a new read.
  world.providers.listen(liveStartChannelProvider, ({ value }) => (seen = value?.name));
  await vi.waitFor(() => expect(seen).toBe('b'));
  world.selectProfile('parents');
  // The last channel belongs to the first profile. This one has none and gets the first channel of
  // the catalogue.
  await vi.waitFor(() => expect(seen).toBe('a'));
  world.selectProfile('kids');
  await vi.waitFor(() => expect(seen).toBe('b'));
  await world.index('s1', [channelOf('a')]);
  // The remembered channel b has left the catalogue, so the start falls back to a.
  await vi.waitFor(() => expect(seen).toBe('a'));
});

test('the newest 60 favourites are "my channels", without those that left the catalogue', async () => {
  const names = Array.from({ length: 70 }, (_, index) => `${index}`);
  // Indexes 0 to 68 and leaves out 69, which becomes the newest favourite and has no channel.
  await world.index(
    's1',
    names.slice(0, 69).map((name) => channelOf(name)),
  );
  for (const name of names) {
    await addFavorite(name);
    // Spaces the favourites a second apart, since their order comes from the time of the update.
    await world.time.pass(1000);
  }
  // A favourite that is not live, which must show up neither in the list nor in the count below.
  await world.providers.read(favoritesRepositoryProvider).toggle(favoriteOf('603'));
  // The newest 60 are 69 down to 10, cut before the catalogue is asked. 69 is not found there and
  // nothing older moves up, so 59 remain, from 68 down to 10.
  expect(await namesOf(favoriteLiveChannelsProvider)).toEqual(names.slice(10, 69).toReversed());
  // Stars come from the stored ids as well, so 69 keeps its star without a channel. All 70 live
  // favourites count.
  expect(world.providers.read(favoriteChannelIdsProvider).size).toBe(70);

  world.selectProfile('parents');
  expect(await namesOf(favoriteLiveChannelsProvider)).toEqual([]);
  world.selectProfile(undefined);
  expect(await namesOf(favoriteLiveChannelsProvider)).toEqual([]);
});

test('a playlist that moved keeps its favourite, recent and last channels', async () => {
  const playlist = (login: string, ...more: readonly Partial<LiveChannel>[]) =>
    world.index('s1', [
      ...['1', '2', '3', '4'].map((number) => inPlaylist(`Channel ${number}`, login, number)),
      ...more,
    ]);
  // The login is part of the id, so a new login gives the same channel another id while its name
  // and stream number stay.
  const inPlaylist = (name: string, login: string, number: string) => ({
    id: `s1:m3u_http://h.test/${login}/${number}.ts?a=b/c|Referer=http://h.test/`,
    name,
  });
  const idOf = (login: string, number: string) => inPlaylist('', login, number).id;
  const favorites = world.providers.read(favoritesRepositoryProvider);
  const history = world.providers.read(liveHistoryRepositoryProvider);
  await playlist('anna/old');
  const [first, , third] = await world.providers
    .read(liveCatalogDbProvider)
    .groupChannels(['s1'], 'All', 9);
  for (const channel of [first!, third!]) {
    await toggleLiveChannelFavorite(world.providers, channel);
    await history.addZapHistoryEntry({ channelId: channel.id, channelName: channel.name });
  }
  await history.saveLastChannel({ channelId: third!.id, channelName: third!.name });
  // Another one of the name and number: which is meant nobody knows.
  await playlist('anna/new', { ...inPlaylist('Channel 1', 'bert', '1') });

  // Channel 1 now has two candidates, those of anna and bert, and is dropped instead of guessed.
  // Channel 3 has one.
  expect(await namesOf(favoriteLiveChannelsProvider)).toEqual(['Channel 3']);
  expect(await namesOf(recentLiveChannelsProvider)).toEqual(['Channel 3']);
  expect(await startChannel()).toBe('Channel 3');
  const moved = { id: idOf('anna/new', '3'), name: 'Channel 3' };
  const stars = () => world.providers.read(favoriteChannelIdsProvider);
  // The set of stars is read at once, with the stored ids alone, and gains the new id when the
  // lookup in the catalogue has finished. Hence the wait.
  await vi.waitFor(() => expect(stars()).toContain(moved.id));
  await history.addZapHistoryEntry({ channelId: moved.id, channelName: moved.name });
  // History now holds the channel under its old and its new id, and both lead to one entry.
  expect(await namesOf(recentLiveChannelsProvider)).toEqual(['Channel 3']);

  // The favourite is stored under the old id, so the toggle must find it there. Looking for the
  // new id alone would add a second favourite instead of removing the first.
  await toggleLiveChannelFavorite(world.providers, moved);
  expect(stars()).not.toContain(moved.id);
  // Channel 1 could not be matched and was not listed, yet its record stays as it was.
  expect((await favorites.listFavorites()).map(({ contentId }) => contentId)).toEqual([first!.id]);
});

test('a channel of a playlist that moved is found by a name that was kept with "&amp;"', async () => {
  const idOf = (login: string) => `s1:m3u_http://h.test/${login}/7.ts`;
  // The login differs from that of the remembered id, so a lookup by the exact id cannot find the
  // channel.
  await world.index('s1', [channelOf('Food & Home', { id: idOf('new') }), channelOf('Another')]);
  await world.providers
    .read(liveHistoryRepositoryProvider)
    .saveLastChannel({ channelId: idOf('old'), channelName: 'Food &amp; Home' });
  expect(await startChannel()).toBe('Food & Home');
});

test('a favourite that came without its name is found by the number of its stream', async () => {
  const old = 's1:m3u_http://h.test/anna/old/';
  for (const ending of ['7.ts', 'index.m3u8']) {
    const contentId = old + ending;
    // The title merely repeats the id, which counts as having no name, so the lookup gets none and
    // must do with the address.
    const snapshot = { title: contentId, provider: 'live', mediaType: 'live' };
    const favorite = favoriteOf(contentId, { mediaType: 'live', snapshot });
    await world.providers.read(favoritesRepositoryProvider).toggle(favorite);
  }
  await world.index('s1', [
    { id: 's1:m3u_http://h.test/anna/new/7.ts', name: 'seven' },
    { id: 's1:m3u_http://h.test/anna/new/8.ts', name: 'eight' },
    { id: 's1:m3u_http://h.test/anna/new/index.m3u8', name: 'any' },
  ]);
  // 7.ts leads to "seven" by its number. The other favourite ends in index.m3u8, which has no
  // number to go by, so the channel "any" is not taken for it although the endings are equal.
  expect(await namesOf(favoriteLiveChannelsProvider)).toEqual(['seven']);
  // Here the folders tell the channels apart.
  const other = { id: 's1:m3u_http://h.test/hls/other/7.ts', name: 'other' };
  await toggleLiveChannelFavorite(world.providers, { ...other, id: `${other.id}?old` });
  await world.index('s1', [other, { id: 's1:m3u_http://h.test/hls/third/8.ts', name: 'third' }]);
  const stored = await world.providers.read(storedFavoriteIdsProvider.future);
  // The map leads from the id that the channel has now to the ids under which it was starred.
  expect(stored.get(other.id)).toEqual([`${other.id}?old`]);
});

test('favourites that were put right after a list was numbered anew stay so after a new login', async () => {
  const { providers } = world;
  const index = (login: string, names: readonly string[]) =>
    world.index(
      's1',
      names.map((name, number) => ({ id: `s1:m3u_http://h.test/${login}/${number}.ts`, name })),
    );
  const toggle = async (number: number) => {
    const id = `s1:m3u_http://h.test/old/${number}.ts`;
    // Reads the channel as the catalogue has it at this moment. The same number can therefore
    // stand for another name later on.
    const [channel] = await providers.read(liveCatalogDbProvider).channelsByIds([id]);
    await toggleLiveChannelFavorite(providers, channel!);
  };
  await index('old', ['One', 'Two']);
  for (const number of [0, 1]) await toggle(number);
  const names = ['New', 'One', 'Two'];
  await index('old', names);
  // After the renumbering, 0 is New, 1 is One and 2 is Two. The star on 0 is taken off and one on
  // 2 is added, which leaves 1 and 2.
  for (const number of [0, 2]) await toggle(number);
  // The favourite under 1 was made when that number was Two. It has to take the name One before
  // the login changes, because afterwards its old id is gone from the catalogue and the name must
  // lead to the right channel.
  await nameKeptChannels(providers, 's1');
  await index('new', names);
  const favorites = await providers.read(favoriteLiveChannelsProvider.future);
  expect(favorites.map(({ name }) => name).toSorted()).toEqual(['One', 'Two']);
});

test('"my channels" that are open show those of a source as soon as it is read', async () => {
  await addFavorite('a');
  let seen: unknown;
  world.providers.listen(favoriteLiveChannelsProvider, ({ value }) => {
    seen = value?.map(({ name }) => name);
  });
  // The favourite exists before its source was read, so the open list settles on being empty
  // first.
  await vi.waitFor(() => expect(seen).toEqual([]));
  await world.index('s1', [channelOf('a')]);
  await vi.waitFor(() => expect(seen).toEqual(['a']));
});

test('a list of recent channels that is open follows each channel that was watched', async () => {
  const heading = '*** NEWS ***';
  await world.index('s1', [channelOf('a'), channelOf('b'), channelOf(heading)]);
  let seen: unknown;
  world.providers.listen(recentLiveChannelsProvider, ({ value }) => {
    seen = value?.map(({ name }) => name);
  });
  const history = world.providers.read(liveHistoryRepositoryProvider);
  // Earlier versions remembered headings, too.
  for (const name of ['a', 'gone', heading, 'b', 'a']) {
    await history.addZapHistoryEntry({ channelId: `s1:${name}`, channelName: name });
  }
  // Newest first, the entries are a, b, the heading, "gone" and a again. The heading is no
  // channel, "gone" is not in the catalogue and the older a is a repeat, which leaves a and b.
  await vi.waitFor(() => expect(seen).toEqual(['a', 'b']));
  await world.index('s1', [channelOf('b')]);
  await vi.waitFor(() => expect(seen).toEqual(['b']));
});

test("a search finds the viewer's channels first, also when another language is chosen", async () => {
  // The two names differ in their prefix alone, so the text matches both equally and the language
  // has to settle the order.
  const channels = ['DE| DEUTSCHLAND', 'FR| FRANCE'].map((groupName) =>
    channelOf(`${groupName.slice(0, 2)}| EUROSPORT 1`, { groupName }),
  );
  await world.index('s1', channels);
  const names = channels.map(({ name }) => name);
  for (const [language, found] of [
    ['fr', names.toReversed()],
    ['de', names],
  ] as const) {
    const settings = world.providers.read(appSettingsProvider.notifier);
    await settings.save({ preferredAudioLanguageCode: language });
    // The same search text is used in both rounds, so the second one fails if ranks of the former
    // language are still in use.
    expect(await namesOf(liveChannelSearchProvider('eurosport 1'))).toEqual(found);
  }
});

test('a search and a group leave out sources that hide the group; a group is kept for a while', async () => {
  await world.index('s1', [channelOf('news 1')]);
  await world.index('s2', [channelOf('news 2', { sourceId: 's2' })]);
  const search = liveChannelSearchProvider('news');
  const group = liveGroupChannelsProvider('All');
  // Both providers are dropped when nobody listens, so these listeners hold them until the test
  // lets go.
  const ends = [search, group].map((one) => world.providers.listen(one, () => undefined));
  expect([await namesOf(search), await namesOf(group)]).toEqual([
    ['news 1', 'news 2'],
    ['news 1', 'news 2'],
  ]);
  await hideGroup('All');
  // The group is hidden for s1 alone, so s2 still delivers its channel under the same key.
  expect([await namesOf(search), await namesOf(group)]).toEqual([['news 2'], ['news 2']]);
  expect(await namesOf(liveChannelSearchProvider(' '))).toEqual([]);

  for (const end of ends) end();
  await world.time.pass(119_999);
  // One millisecond before the two minutes are over, the group is still there, while the search,
  // which has no such cache, is gone.
  expect([search, group].map((one) => world.providers.exists(one))).toEqual([false, true]);
  await world.time.pass(1);
  expect(world.providers.exists(group)).toBe(false);
});

test('a group that could not be read is read anew by whoever asks next', async () => {
  await world.index('s1', [channelOf('a')]);
  const catalog = world.providers.read(liveCatalogDbProvider);
  // Fails once, after which the real method answers again. The second read can succeed only if it
  // really asks the catalogue.
  vi.spyOn(catalog, 'groupChannels').mockRejectedValueOnce(new Error('The disk is full'));
  const group = liveGroupChannelsProvider('All');
  const end = world.providers.listen(group, () => undefined);
  await expect(world.providers.read(group.future)).rejects.toThrow('full');
  end();
  // Gives the provider the chance to be dropped after its last listener left. If the failed read
  // were kept like a good one, the next line would get the same error.
  await world.time.pass(0);
  expect(await namesOf(group)).toEqual(['a']);
});

test('a channel picked outside the list of the current one ends that list', () => {
  const current = world.providers.read(currentLiveChannelProvider.notifier);
  const listAfter = (name: string, ids?: string[]) => {
    current.select(channelOf(name), ids);
    return world.providers.read(currentLiveChannelProvider)?.channelIds;
  };
  const ids = ['s1:a', 's1:b'];
  // The list stays for b, which is in it, and ends with c, which is not. Picking a again does not
  // bring it back, since no list was passed.
  expect([listAfter('a', ids), listAfter('b'), listAfter('c'), listAfter('a')]).toEqual([
    ids,
    ids,
    undefined,
    undefined,
  ]);
});

test('the groups are made ready ahead of the live screen, but not while a source is indexed', async () => {
  const pendingSyncs = world.providers.read(pendingSyncsProvider.notifier);
  // Must come before the warmup starts, or indexing s1 would make the groups at once.
  pendingSyncs.add('s1');
  world.providers.read(liveCatalogWarmupProvider);
  await world.index('s1', [channelOf('a')]);
  await world.time.pass(0);
  // Asks whether the index was ever created without reading it, since a read would create it and
  // spoil the check.
  expect(world.providers.exists(liveCatalogIndexProvider)).toBe(false);
  // Nothing else changes here, so the end of the job alone must set off the warmup.
  pendingSyncs.remove('s1');
  await world.time.pass(0);
  expect(world.providers.exists(liveCatalogIndexProvider)).toBe(true);
});
