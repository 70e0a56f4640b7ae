import { HostError } from '../../src/platform/host/errors.ts';
import type { BrowserWindow } from '../window/browser_window.ts';

/** The page's own clipboard needs no program of the system and works wherever the window does. */
export async function writeClipboard(
  browser: BrowserWindow | undefined,
  text: string,
): Promise<void> {
  await askPage(browser, `writeText(${JSON.stringify(text)})`);
}

export async function readClipboard(browser: BrowserWindow | undefined): Promise<string> {
  return String(await askPage(browser, 'readText()'));
}

async function askPage(browser: BrowserWindow | undefined, call: string): Promise<unknown> {
  const page = browser?.page;
  if (!page) {
    throw new HostError('NOT_SUPPORTED', 'The clipboard needs the window of Orvy.');
  }
  await page.grant(['clipboardReadWrite', 'clipboardSanitizedWrite']);
  // A page without focus is refused, and people switch windows while the app still works.
  await page.send('Emulation.setFocusEmulationEnabled', { enabled: true });
  try {
    return await page.evaluate(`navigator.clipboard.${call}`);
  } catch (error) {
    throw new HostError('NOT_SUPPORTED', 'The system refused its clipboard.', { cause: error });
  } finally {
    await page.send('Emulation.setFocusEmulationEnabled', { enabled: false });
  }
}
