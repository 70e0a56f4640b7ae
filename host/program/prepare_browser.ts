import { createHash } from 'node:crypto';
import { homedir } from 'node:os';
import { basename, join } from 'node:path';
import { findBrowser, hasDisplay } from '../../tools/find_browser.mjs';
import { BrowserWindow } from '../window/browser_window.ts';
import type { StartOptions } from './arguments.ts';

/** The window to come, or nothing where there is no place for one. */
export function prepareBrowser(
  { window, dataFolder, surface = 'desktop' }: StartOptions,
  onClosed: () => void,
): BrowserWindow | undefined {
  if (!window || !hasDisplay()) return undefined;
  const program = findBrowser();
  if (program === undefined) {
    console.error('Orvy found no Chrome, Chromium or Edge for its window, so it only serves.');
    return undefined;
  }
  const profileFolder = profileFolderFor(program, dataFolder);
  return new BrowserWindow({ program, profileFolder, surface, onClosed });
}

/** Ubuntu's Chromium comes as a snap, which may not write into hidden folders like ours. */
export function profileFolderFor(program: string, dataFolder: string, home = homedir()): string {
  if (!program.startsWith('/snap/')) return join(dataFolder, 'window');
  const name = createHash('sha256').update(dataFolder).digest('hex').slice(0, 16);
  return join(home, 'snap', basename(program), 'common', `orvy-${name}`);
}
