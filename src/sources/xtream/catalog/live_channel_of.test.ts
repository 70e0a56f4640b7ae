/*
 * Checks which names are cleaned, and how a channel gets the name and the key of its group.
 */
import { expect, test } from 'vitest';
import { categoryNamesOf } from './category_names.ts';
import { liveChannelOf } from './live_channel_of.ts';

const account = { baseUrl: 'http://h.test', username: 'anna', password: 'lamp' };
const categories = categoryNamesOf([{ category_id: 7, category_name: 'Films &amp; Séries' }]);

// Rows of hashes or stars around a heading stay. The three hashes around "One" go, where a guide
// id or an archive shows that it is a channel.
test.each([
  [{ name: '##### FRANCE #####' }, { name: '##### FRANCE #####' }],
  [{ name: '* * * FRANCE * * *' }, { name: '* * * FRANCE * * *' }],
  [{ name: '## One ##' }, { name: 'One' }],
  [{ name: '### One ###', epg_channel_id: 'one.fr' }, { name: 'One' }],
  [{ name: '### One ###', tv_archive: 1 }, { name: 'One' }],
  [{ name: 'Tom &amp; L&#039;Autre' }, { name: "Tom & L'Autre" }],
  [
    { name: 'A', category_id: '7' },
    { groupName: 'Films & Séries', groupKey: '7' },
  ],
  // What people hid in the group stays hidden.
  [
    { name: 'A', category_name: 'A &amp; B' },
    { groupName: 'A & B', groupKey: 'A &amp; B' },
  ],
])('the channel %j is kept as %j', (item, expected) => {
  // The id is added because an item without one gives no channel.
  const channel = liveChannelOf({ stream_id: 1, ...item }, account, {}, { categories });
  expect(channel).toMatchObject(expected);
});
