/*
 * Runs the search field's notifier without any UI, on a fake clock that moves only when a test
 * passes time. This makes the pause after typing exact to the millisecond.
 */
import { expect, test } from 'vitest';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { liveSearchQueryProvider } from '../../live/channels/live_search_query.ts';
import { ProviderContainer } from '../../platform/providers/providers.ts';
import { searchFieldProvider } from './search_field_state.ts';

function openField(path: string) {
  const time = new FakeTime();
  const providers = new ProviderContainer({ overrides: time.overrides });
  providers.listen(searchFieldProvider, () => {});
  const field = providers.read(searchFieldProvider.notifier);
  // Tells the notifier its starting page; the later rules depend on the page before as well as on
  // the new one.
  field.follow(path, '');
  return { time, providers, field, read: () => providers.read(searchFieldProvider) };
}

test('suggestions are looked for 320 ms after the last key', async () => {
  const { time, field, read } = openField('/home');
  field.type('ne');
  await time.pass(300);
  field.type('news');
  // The second key restarted the wait, so 619 ms after the first one there is still nothing
  // settled.
  await time.pass(319);
  expect(read()).toMatchObject({ text: 'news', settledText: '' });
  await time.pass(1);
  expect(read()).toMatchObject({ settledText: 'news', isDismissed: false });
});

test('what was dismissed stays so until somebody types or comes back', async () => {
  const { time, field, read } = openField('/home');
  field.type('news');
  field.dismiss();
  // Far more than 320 ms: dismissing has to cancel the pending timer, or the suggestions would
  // come back by themselves.
  await time.pass(1000);
  expect(read().isDismissed).toBe(true);
  field.reopen();
  expect(read()).toMatchObject({ settledText: 'news', isDismissed: false });
});

test('on the live page the field filters the channels, and shows by what they are filtered', async () => {
  const { time, providers, field, read } = openField('/live');
  field.type('sport');
  await time.pass(320);
  expect(providers.read(liveSearchQueryProvider)).toBe('sport');
  expect(read().isDismissed).toBe(false);
  // A query set from elsewhere differs from the typed text, so it fills the field and closes the
  // suggestions. The field's own query equalled its text and left them open.
  providers.read(liveSearchQueryProvider.notifier).set('');
  expect(read()).toMatchObject({ text: '', isDismissed: true });
});

test.each([
  ['/home', '/search', 'news', 'news'],
  ['/search', '/search', 'weather', 'weather'],
  ['/search', '/details/603', '', 'typed'],
  ['/details/603', '/home', '', ''],
  ['/search', '/settings/sources', '', ''],
  ['/live', '/player', '', 'typed'],
  ['/live', '/details/603', '', ''],
  ['/home', '/live', '', 'filter'],
])('from %s to %s (q=%j) the field shows %j', (from, to, query, text) => {
  const { providers, field, read } = openField(from);
  field.type('typed');
  // Set while the path is still the old one, so the listener ignores it and `follow` has to read
  // the filter itself.
  if (to === '/live') providers.read(liveSearchQueryProvider.notifier).set('filter');
  field.follow(to, query);
  expect(read().text).toBe(text);
});
