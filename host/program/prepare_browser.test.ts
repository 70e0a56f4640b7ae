/*
 * Checks that a browser under /snap/ gets a profile folder in its snap's common folder, distinct
 * per data folder, while others use the data folder's own window subfolder.
 */
import { expect, test } from 'vitest';
import { profileFolderFor } from './prepare_browser.ts';

test('a browser in a snap gets a folder that it may write to, one for each data folder', () => {
  const folders = ['one', 'two'].map((name) =>
    profileFolderFor('/snap/bin/chromium', `/home/ada/.local/share/${name}`, '/home/ada'),
  );
  expect(new Set(folders).size).toBe(2);
  for (const folder of folders) expect(folder).toMatch(/^\/home\/ada\/snap\/chromium\/common\/\w/);
  expect(profileFolderFor('/usr/bin/chromium', '/data')).toBe('/data/window');
});
