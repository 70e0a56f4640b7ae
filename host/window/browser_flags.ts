import { readFileSync } from 'node:fs';
import { join } from 'node:path';
// The whole package takes longer to load than our host.
import { DEFAULT_FLAGS } from 'chrome-launcher/dist/flags.js';
import type { DeviceKind } from '../../src/platform/host/device.ts';

/** Logical pixels. */
const SIZES: Readonly<Record<DeviceKind, readonly [width: number, height: number]>> = {
  tv: [960, 540],
  mobile: [390, 844],
  desktop: [1280, 800],
};
/** Pictures have other addresses after each start, and the browser would keep the old ones for months. */
const CACHE_BYTES = 80_000_000;
/** Good for tests, wrong for people who want to hear and to be warned. */
const ONLY_FOR_TESTS = new Set(['--mute-audio', '--disable-hang-monitor']);

/** Shown until the app's address has gone through the pipe: dark, like the app. */
const FIRST_PAGE = 'text/html,<style>html{background:%2305060a}</style>';

export function browserFlags(surface: DeviceKind, profileFolder: string): string[] {
  const isRoot = process.getuid?.() === 0;
  // The browser keeps a window's place and size by its first page: a television's is no desktop's.
  const firstPage = surface === 'desktop' ? FIRST_PAGE : `${FIRST_PAGE}<!--${surface}-->`;
  return [
    ...DEFAULT_FLAGS.filter((flag) => !ONLY_FOR_TESTS.has(flag)),
    '--remote-debugging-pipe',
    `--user-data-dir=${profileFolder}`,
    ...(knowsWindow(profileFolder, firstPage) ? [] : [`--window-size=${SIZES[surface].join(',')}`]),
    // Without its language packs the browser would call every device English.
    `--accept-lang=${Intl.DateTimeFormat().resolvedOptions().locale}`,
    `--disk-cache-size=${CACHE_BYTES}`,
    '--hide-crash-restore-bubble',
    '--ozone-platform-hint=auto',
    // Many TVs have 2 GB of memory. Without it up to 512 MB are full of pictures that nobody sees any more.
    // But it has scripts spare memory, too, and those that make many small objects took several times as long.
    ...(surface === 'tv'
      ? ['--enable-low-end-device-mode', '--js-flags=--no-optimize-for-size']
      : []),
    // A browser of root refuses its sandbox; the second flag spares the warning about the first.
    ...(isRoot ? ['--no-sandbox', '--test-type'] : []),
    // Started by an administrator, it would start itself anew without those rights, and lose its pipes.
    ...(process.platform === 'win32' ? ['--do-not-de-elevate'] : []),
    `--app=data:${firstPage}`,
  ];
}

/** Whether the browser brings a window back as it was left; a size of ours would come before that one. */
function knowsWindow(profileFolder: string, firstPage: string): boolean {
  try {
    const text = readFileSync(join(profileFolder, 'Default/Preferences'), 'utf8');
    const { browser } = JSON.parse(text) as { browser: { app_window_placement: object } };
    return `_${firstPage}` in browser.app_window_placement;
  } catch {
    return false; // A new profile, or a browser that keeps it elsewhere.
  }
}
