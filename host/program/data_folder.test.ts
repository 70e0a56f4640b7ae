/*
 * Checks the default folder on three systems, with environment and home passed in rather than
 * taken from the machine. A relative XDG_DATA_HOME must be ignored.
 */
import { expect, test } from 'vitest';
import { defaultDataFolder } from './data_folder.ts';

test.each([
  ['linux', {}, '/home/ada/.local/share/orvy'],
  ['linux', { XDG_DATA_HOME: '/data' }, '/data/orvy'],
  ['linux', { XDG_DATA_HOME: 'relative' }, '/home/ada/.local/share/orvy'],
  ['darwin', {}, '/home/ada/Library/Application Support/Orvy'],
  ['win32', { LOCALAPPDATA: '/local' }, '/local/Orvy'],
] as const)('on %s with %j data lies in %s', (system, environment, folder) => {
  expect(defaultDataFolder(system, environment, '/home/ada')).toBe(folder);
});
