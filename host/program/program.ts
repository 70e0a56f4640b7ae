import { dirname, join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import type { RunningHost } from '../create_host.ts';
import type { PageServer } from '../server/server.ts';
import type { BrowserWindow } from '../window/browser_window.ts';
import type { StartOptions } from './arguments.ts';
import { type Door, openDoor, type Welcome } from './door.ts';
import type { FolderLock } from './folder_lock.ts';
import { OWN_BUILD } from './own_build.ts';
import { prepareBrowser } from './prepare_browser.ts';
import { refusedOptions } from './refused_options.ts';
import { usualPort } from './usual_port.ts';

/** A page that reloads comes back sooner. */
const PAGE_AWAY_MS = 5000;
/** What the app gets to save its state when it hears that it ends. */
const LAST_WORDS_MS = 300;

/** The page server, the host and its window: started in order and ended together. */
export class Program {
  private readonly browser: BrowserWindow | undefined;
  private server?: PageServer;
  private host?: RunningHost;
  private door?: Door;
  private starting?: Promise<void>;
  private ending?: Promise<void>;
  private hasPage = false;
  private awayTimer?: NodeJS.Timeout;

  constructor(
    private readonly options: StartOptions,
    private readonly lock: FolderLock,
    private readonly onWindowClosed: () => void,
  ) {
    this.browser = prepareBrowser(options, () => this.watchWindow());
  }

  start(): Promise<void> {
    this.starting ??= this.compose();
    return this.starting;
  }

  end(): Promise<void> {
    this.ending ??= this.closeAll();
    return this.ending;
  }

  private async compose(): Promise<void> {
    const serving = this.serve();
    await Promise.all([serving, this.openWindow(serving)]);
  }

  private async serve(): Promise<void> {
    const { dataFolder, surface, backend, images, port, page } = this.options;
    // The browser takes longest to start, so all the rest is loaded meanwhile.
    const { startServer } = await import('../server/server.ts');
    const { createHost } = await import('../create_host.ts');
    this.door = await openDoor((asked) => this.welcome(asked));
    const { port: doorPort, key } = this.door;
    await this.lock.publish({ pid: process.pid, port: doorPort, key, build: OWN_BUILD });
    this.server = await startServer({
      pageFolder: join(dirname(fileURLToPath(import.meta.url)), '../page'),
      port,
      usualPort: usualPort(dataFolder),
      onPage: (present) => {
        this.hasPage = present;
        // The printed one was for the case that the window doesn't open.
        if (present && this.browser?.page) this.server?.endAddresses();
        this.watchWindow();
      },
    });
    const { access } = this.server;
    this.host = await createHost({
      dataFolder,
      surface,
      backend,
      images,
      access,
      browser: this.browser,
    });
    this.host.listen('window', (event) => {
      if (event === 'close') this.onWindowClosed();
    });
    this.server.serve(this.host);
    console.log(`Orvy is ready: ${this.server.newAddress(page)}`);
  }

  private async openWindow(serving?: Promise<void>): Promise<void> {
    clearTimeout(this.awayTimer);
    try {
      await this.browser?.open(async () => {
        await serving;
        return this.server!.newAddress(this.options.page);
      });
    } catch (error) {
      if (this.ending) return;
      console.error(
        `Orvy could not open its window (${(error as Error).message}). Open the address above in a browser.`,
      );
    }
  }

  /** What a second start on the same data folder gets. */
  private async welcome(asked: StartOptions): Promise<Welcome> {
    await this.starting;
    this.refuseAtEnd();
    const { port } = this.server!;
    const refused = refusedOptions(asked, { ...this.options, port });
    if (refused.length > 0) return { refused };
    if (this.browser && !this.browser.page) await this.openWindow();
    this.refuseAtEnd();
    if (!this.browser?.page) {
      return { shown: false, address: this.server!.newAddress(this.options.page) };
    }
    await this.browser.page.bringToFront();
    return { shown: true };
  }

  /** Without an answer a second start waits for the end, and then runs by itself. */
  private refuseAtEnd(): void {
    if (this.ending) throw new Error('Orvy is ending');
  }

  /** Ends the program when its window is closed and no other page came for some seconds. */
  private watchWindow(): void {
    clearTimeout(this.awayTimer);
    if (!this.browser || this.browser.page || this.hasPage) return;
    this.awayTimer = setTimeout(this.onWindowClosed, PAGE_AWAY_MS);
  }

  private async closeAll(): Promise<void> {
    clearTimeout(this.awayTimer);
    this.host?.announceEnd();
    if (this.hasPage) await wait(LAST_WORDS_MS);
    await this.browser?.close();
    await this.server?.close();
    await this.host?.close();
    await this.door?.close();
    await this.lock.release();
  }
}
