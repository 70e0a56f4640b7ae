/*
 * Times single queries that go from a page in Chromium through the server to a SQLite database and
 * back, and reports their median. One folder holds both the built page and the database file. The
 * clock runs in the page, inside timeCalls, so a time covers the way there, the query and the way
 * back.
 */
import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { createDatabases } from '../host/databases/databases.ts';
import { startServer } from '../host/server/server.ts';
import type { Host } from '../src/platform/host/host.ts';
import type { HostConnection } from '../src/platform/host_connection/connect_host.ts';
import { buildPage } from '../src/platform/host_connection/testing/build_page.ts';
import { findBrowser } from '../tools/find_browser.mjs';
import type { Measurement } from '../tools/measurement.ts';
import { median } from './median.ts';

const CALLS = 2000;

/**
 * For the type checker only: the global exists in the page, where timeCalls runs, and not in this
 * module.
 */
declare const connection: HostConnection;

/** How long the page waits for a row of a database. */
export async function measure(): Promise<Measurement[]> {
  const pageFolder = await buildPage();
  const server = await startServer({ pageFolder });
  const databases = await createDatabases({ support: pageFolder, temporary: pageFolder });
  // The host has just two parts here, hence the cast. Its listen subscribes nobody and hands back
  // a function that does nothing.
  server.serve({ databases, listen: () => () => undefined } as unknown as Host);
  const browser = await chromium.launch({ executablePath: findBrowser() });
  try {
    const page = await browser.newPage();
    await page.goto(server.newAddress());
    await page.waitForFunction(() => 'connection' in globalThis);
    // Playwright sends timeCalls to the page as source text, so it can use neither imports nor
    // constants of this module. What it needs must come through this serialisable argument.
    const times = await page.evaluate(timeCalls, {
      path: join(pageFolder, 'titles.db'),
      count: CALLS,
    });
    return [
      {
        name: 'A call from the page through the host to SQLite and back, median',
        value: median(times),
        unit: 'ms',
        atMost: 1,
      },
    ];
  } finally {
    await browser.close();
    await server.close();
    await databases.close();
    // Comes last, since the database file lies in this folder too.
    await rm(pageFolder, { recursive: true });
  }
}

/** Runs in the page. */
async function timeCalls({ path, count }: { path: string; count: number }): Promise<number[]> {
  const { databases } = connection.host;
  const handle = await databases.open(path);
  await databases.execute(handle, { sql: 'CREATE TABLE titles (id INTEGER PRIMARY KEY, title)' });
  const rows = Array.from({ length: count }, (_, id) => [id, `Title ${id}`]);
  await databases.executeMany(handle, 'INSERT INTO titles VALUES (?, ?)', rows);
  const times: number[] = [];
  // Each call waits for the one before, so no time includes a queue.
  for (let id = 0; id < count; id++) {
    const start = performance.now();
    const found = await databases.query(handle, {
      sql: 'SELECT title FROM titles WHERE id = ?',
      values: [id],
    });
    times.push(performance.now() - start);
    // Stands after the clock has stopped, so the check costs the measurement nothing.
    if (found.length !== 1) throw new Error(`Row ${id} is missing.`);
  }
  return times;
}
