import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { fileAnswer } from '../test/world/file_answer.ts';
import { endlessStream } from '../test/world/media/endless_stream.ts';
import { startWorld, type World } from '../test/world/world.ts';
import { findBrowser } from '../tools/find_browser.mjs';

/** Where the workbench looks for its media. */
const WORLD_PORT = 47_810;
const READY = /^Orvy is ready: (\S+)/m;
const LOOP_SECONDS = 8;
const FILM_SECONDS = 64;

export interface OpenWorkbench {
  readonly page: Page;
  readonly world: World;
  /** Fills the window with a component as it is on a surface. */
  show(item: string, surface: string): Promise<void>;
  close(): Promise<void>;
}

/** The workbench in a browser, with the stand-in partners that it plays from. */
export async function openWorkbench(): Promise<OpenWorkbench> {
  const folder = await mkdtemp(join(tmpdir(), 'orvy_bench_'));
  const world = await startWorld(WORLD_PORT);
  const words = ['--workbench', '--no-window', '--data', folder];
  const host = spawn(process.execPath, ['dist/host/main.js', ...words], {
    stdio: ['ignore', 'pipe', 2],
  });
  // Also where a measurement is given up.
  process.once('exit', () => host.kill());
  const [line] = (await once(host.stdout!, 'data')) as [Buffer];
  const browser = await chromium.launch({ executablePath: findBrowser(), chromiumSandbox: false });
  const page = await browser.newPage();
  await page.goto(READY.exec(line.toString())?.[1] ?? '');
  await page.waitForURL(({ search }) => !search.includes('token'));
  const { origin } = new URL(page.url());
  return {
    page,
    world,
    async show(item, surface) {
      const query = new URLSearchParams({ item, surface, alone: '' });
      await page.goto(`${origin}/workbench.html?${query}`);
    },
    async close() {
      await browser.close();
      host.kill();
      await once(host, 'exit');
      await world.close();
      await rm(folder, { recursive: true, maxRetries: 5 });
    },
  };
}

/** Has the film of the workbench show 50 pictures a second, 1280 by 720, for a minute. */
export async function serveFastFilm({ media: { server } }: World): Promise<void> {
  const round = await readFile('bench/media_films/720p50.mpegts');
  const parts = endlessStream(round, LOOP_SECONDS, FILM_SECONDS);
  const first: IteratorResult<Uint8Array, void> = await parts.next();
  const content = Buffer.from(first.value ?? []);
  server.serve('/fast.ts', (request) => fileAnswer(request, content, 'video/mp2t'));
  server.disturb('/movie/long_harbour.mkv', { redirectTo: `${server.origin}/fast.ts` });
}
