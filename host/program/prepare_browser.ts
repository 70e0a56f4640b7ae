import { join } from 'node:path';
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
  const profileFolder = join(dataFolder, 'window');
  return new BrowserWindow({ program, profileFolder, surface, onClosed });
}
