/*
 * Checks how `mergeGroups` joins the groups of several sources into one list: which are the same
 * group, which are hidden, how channels are added up and how the result is sorted. The helpers
 * build sources in which everything is visible and unordered unless a test says otherwise.
 * `isAdultGroup` and `groupOfChannel` are tested along with it, as the first decides what is
 * hidden and the second finds a channel's group in the merged index.
 */
import { expect, test } from 'vitest';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import type { LiveGroup } from '../../sources/offer/live_channel.ts';
import { channelOf } from '../catalog/testing/channels.ts';
import { isAdultGroup } from './is_adult_group.ts';
import { groupOfChannel, mergeGroups, type SourceGroups } from './live_catalog_index.ts';

const group = (key: string, channelCount = 1, adultChannelCount = 0, name = key): LiveGroup => ({
  key,
  name,
  channelCount,
  adultChannelCount,
});

function sourceWith(sourceId: string, groups: LiveGroup[], more: Partial<SourceGroups> = {}) {
  return { sourceId, groups, visibility: new Map<string, boolean>(), order: [], ...more };
}

const merge = (
  sources: readonly SourceGroups[],
  showAdultContent = false,
  locale: OrvyLocale = 'en',
) => mergeGroups(sources, showAdultContent, lookupOrvyL10n(locale));

// Half is enough: 5 of 10 counts, 4 of 10 doesn't. "XXX" is told by its name without any adult
// channel, and a group without channels must not pass as 0 of 0.
test.each([
  [group('Films', 10, 5), true],
  [group('Films', 10, 4), false],
  [group('7', 3, 0, 'XXX'), true],
  [group('Films', 0, 0), false],
])('%j is for adults: %j', (one, isAdult) => {
  expect(isAdultGroup(one)).toBe(isAdult);
});

const hidden = { visibility: new Map([['news', false]]) };
// The name comes from the first source that shows the group, so "NEWS" appears once A hides it.
// Names that differ in case alone still make one group.
test.each([
  ['shown by both', {}, {}, 50, ['A', 'B'], 'News'],
  ['hidden in B', {}, hidden, 30, ['A'], 'News'],
  ['hidden in A', hidden, {}, 20, ['B'], 'NEWS'],
])('a group %s', (_, ofA, ofB, channelCount, sourceIds, name) => {
  const index = merge(
    [
      sourceWith('A', [group('news', 30, 0, 'News')], ofA),
      sourceWith('B', [group('news', 20, 0, 'NEWS')], ofB),
    ],
    false,
  );
  expect(index.groups).toEqual([{ ...group('news', channelCount, 0, name), sourceKey: 'news' }]);
  expect(index.groupSources).toEqual(new Map([['news', sourceIds]]));
  expect(index.channelCount).toBe(channelCount);
});

test('a number that means another group to another source joins nothing', () => {
  const news = group('1', 2, 0, 'News');
  const kids = group('1', 3, 0, 'Kids');
  // A comes first, so its "News" owns the key "1". "Kids" gets a key with its name added, under
  // which B and C join to 3 + 3 channels.
  const sources = [sourceWith('A', [news]), sourceWith('B', [kids]), sourceWith('C', [kids])];
  const index = merge(sources, false);
  expect(index.groups).toMatchObject([
    { name: 'Kids', channelCount: 6, sourceKey: '1' },
    { name: 'News', channelCount: 2, key: '1' },
  ]);
  // Channels know their group by the source's own key "1", so the source has to tell which group
  // is meant. D shows none.
  const nameFor = (sourceId: string) =>
    groupOfChannel(index, channelOf('c', { sourceId, groupKey: '1' }))?.name;
  expect(['A', 'B', 'C', 'D'].map(nameFor)).toEqual(['News', 'Kids', 'Kids', undefined]);

  // B's choices for "1" concern "Kids" alone and must neither hide nor move the "News" of A.
  const ofB = { visibility: new Map([['1', false]]), order: ['1'] };
  const hiddenInB = merge([sourceWith('A', [news]), sourceWith('B', [kids], ofB)], false);
  expect(hiddenInB.groups.map(({ name }) => name)).toEqual(['News']);
  const orderedByB = merge(
    [sourceWith('A', [news, group('2', 1, 0, 'Art')]), sourceWith('B', [kids], { order: ['1'] })],
    false,
  );
  expect(orderedByB.groups.map(({ name }) => name)).toEqual(['Kids', 'Art', 'News']);
});

test('groups stand where the first source that ordered them has them, the others follow by name', () => {
  const { groups } = merge(
    [
      sourceWith(
        'A',
        ['E', 'a', 'b'].map((key) => group(key)),
        { order: ['b', 'a'] },
      ),
      sourceWith(
        'B',
        ['c', 'd', 'a'].map((key) => group(key)),
        { order: ['c', 'a'] },
      ),
    ],
    false,
  );
  // The positions are b 0, a 1 and c 2, as B's later place for "a" doesn't count. "d" and "E" have
  // none and are compared without regard to case.
  expect(groups.map(({ key }) => key)).toEqual(['b', 'a', 'c', 'd', 'E']);
});

test('groups stand in the order of the names that are shown, unless people gave them another', () => {
  const names = ['FR| TNT', 'AR| Zaïr', 'Ungrouped', 'CANAL+ SPORT', 'FR| Sport', 'BE| Sport'];
  const groups = names.map((name) => group(name));
  const inOrder = (order: string[], locale?: OrvyLocale) =>
    merge([sourceWith('A', groups, { order })], false, locale).groups.map(({ name }) => name);
  // "AR| Zaïr" would come first by its raw name, but it is last by the one that is shown.
  const byName = ['BE| Sport', 'CANAL+ SPORT', 'FR| Sport', 'FR| TNT', 'Ungrouped', 'AR| Zaïr'];
  expect(inOrder([])).toEqual(byName);
  expect(inOrder(['AR| Zaïr', 'FR| TNT'])).toEqual([
    'AR| Zaïr',
    'FR| TNT',
    ...byName.slice(0, 3),
    'Ungrouped',
  ]);
  // "Sans groupe".
  expect(inOrder([], 'fr').indexOf('Ungrouped')).toBe(3);
});

test('an adult group of two sources is hidden once, unless adult content is shown', () => {
  // Both are for adults, with 4 of 4 and 1 of 2 channels, and share one key, so they count as one
  // hidden group.
  const sources = [sourceWith('A', [group('18', 4, 4)]), sourceWith('B', [group('18', 2, 1)])];
  expect(merge(sources, false)).toMatchObject({ hiddenAdultGroupCount: 1, groups: [] });
  expect(merge(sources, true)).toMatchObject({
    hiddenAdultGroupCount: 0,
    groups: [{ ...group('18', 6), sourceKey: '18' }],
  });
});
