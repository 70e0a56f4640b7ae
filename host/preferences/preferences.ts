/*
 * Offers the log in one file of the folder as the host's preferences: reads come from memory, and
 * a change settles once it is written.
 */
import { join } from 'node:path';
import type { HostPreferences, PreferenceValue } from '../../src/platform/host/preferences.ts';
import type { Running } from '../service.ts';
import { isPreferenceValue } from './preference_lines.ts';
import { PreferenceLog } from './preference_log.ts';

export async function createPreferences(folder: string): Promise<Running<HostPreferences>> {
  const log = await PreferenceLog.open(join(folder, 'preferences.jsonl'));

  return {
    readAll: async () => Object.fromEntries(log.values),
    async write(key: string, value: PreferenceValue) {
      // 0.5 would be written but count as a damaged line at the next start.
      if (!isPreferenceValue(value)) throw new TypeError(`No value for a preference: ${key}`);
      await log.change(key, value);
    },
    remove: (key) => log.change(key, undefined),
    takeDamage: async () => log.takeDamage(),
    close: () => log.close(),
  };
}
