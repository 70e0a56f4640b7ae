/*
 * Drives a real browser against a real server with a fake host behind it. The test follows a page
 * from the entrance address through a call, a long stream and a reload, and checks that the reload
 * gives back what the first page had opened.
 */
import { rm } from 'node:fs/promises';
import { chromium } from 'playwright-core';
import type { Page } from 'playwright-core';
import { expect, test, vi } from 'vitest';
import type { Host } from '../../src/platform/host/host.ts';
import type { HostConnection } from '../../src/platform/host_connection/connect_host.ts';
import { buildPage } from '../../src/platform/host_connection/testing/build_page.ts';
import { findBrowser } from '../../tools/find_browser.mjs';
import { startServer } from './server.ts';

const STREAM_BYTES = 20_000_000;

/**
 * Exists only in the page: the functions given to evaluate() run there, not in this process.
 */
declare const connection: HostConnection | undefined;

/** The entrance moves on to the page by itself. */
function connected(page: Page): Promise<void> {
  return vi.waitFor(
    async () => {
      // Fails while the entrance is still moving on or the connection is missing; waitFor then
      // tries again.
      const answer = page.evaluate(() => connection?.host.secrets.read('key'));
      expect(await answer).toBe('value');
    },
    { timeout: 10_000 },
  );
}

test('a browser enters by the printed address, calls, streams, and reloads', async () => {
  const pageFolder = await buildPage();
  const server = await startServer({ pageFolder });
  const dispose = vi.fn<Host['media']['dispose']>(async () => undefined);
  server.serve({
    listen: () => () => undefined,
    secrets: { read: async () => 'value' },
    media: { create: async () => 7, dispose },
    files: { stream: async () => new Blob([new Uint8Array(STREAM_BYTES).fill(1)]).stream() },
  } as unknown as Host);
  const browser = await chromium.launch({ executablePath: findBrowser(), chromiumSandbox: false });
  try {
    const page = await browser.newPage();
    await page.goto(server.newAddress());
    await connected(page);
    expect(page.url()).toBe(`${server.access.pageOrigin}/`);
    expect(await page.evaluate(() => document.cookie)).toBe('');

    // Each byte sent is 1, so the sum equals the number of bytes, and a lost or repeated piece
    // would change it.
    const sum = await page.evaluate(async () => {
      let ones = 0;
      for await (const piece of await connection!.host.files.stream('film')) {
        for (const byte of piece) ones += byte;
      }
      return ones;
    });
    expect(sum).toBe(STREAM_BYTES);

    await page.evaluate(() => connection!.host.media.create());
    await page.reload();
    // Calls of the new page wait for the cleaning up after the old one, so once this read answers,
    // player 7 should have been disposed of.
    await connected(page);
    expect(dispose).toHaveBeenCalledExactlyOnceWith(7);
  } finally {
    await browser.close();
    await server.close();
    await rm(pageFolder, { recursive: true });
  }
});
