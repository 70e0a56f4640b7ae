/*
 * Checks that a playlist and a guide too large for a small disk fail with `DISK_FULL` and leave
 * the stored rows alone. Both are first read with 1000 entries, which fit; then `count` is raised
 * and the same two readings run again with 60,000, while a timer samples the free space. The
 * bodies are generators, so they needn't be built as one large string.
 */
import { statfsSync } from 'node:fs';
import { expect, test } from 'vitest';
import { createHost } from '../../../host/create_host.ts';
import { makeSmallDisk } from '../../../test/small_disk.ts';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { countRows } from '../../core/storage/source_database/testing/source_database_world.ts';
import { LiveCatalogDb } from '../../live/catalog/live_catalog_db.ts';
import { EpgRepository } from '../../live/epg/epg_repository.ts';
import { Address } from '../../platform/address/address.ts';
import { indexPlaylist } from './testing/index_playlist.ts';

const MB = 1_000_000;
const FEW = 1000;
/** Their rows would take twice the disk. */
const MANY = 60_000;
/**
 * 31 characters repeated 60 times make 1860, so 60,000 programmes carry about 112 MB of
 * descriptions.
 */
const LONG_TEXT = 'A long evening at the harbour. '.repeat(60);

async function* playlist(count: number): AsyncGenerator<Uint8Array> {
  yield Buffer.from('#EXTM3U\n');
  for (let number = 0; number < count; number++) {
    // The padding adds 500 characters to each address, about 30 MB over 60,000 channels, and the
    // number keeps the addresses distinct.
    const path = `${'long/'.repeat(100)}${number}.ts`;
    yield Buffer.from(`#EXTINF:-1,Channel ${number}\nhttp://panel.test/hunter2/${path}\n`);
  }
}

async function* guide(count: number): AsyncGenerator<Uint8Array> {
  yield Buffer.from('<tv><channel id="one"><display-name>One</display-name></channel>');
  for (let number = 0; number < count; number++) {
    // The programmes share channel and times and differ only in their titles; the final count of
    // 1000 relies on each having a row of its own.
    yield Buffer.from(`<programme channel="one" start="20260305120000" stop="20260305130000">
      <title>Show ${number}</title><desc>${LONG_TEXT}</desc></programme>`);
  }
  yield Buffer.from('</tv>');
}

test('what is too large for the disk leaves some room, gives back what it took, and keeps what was there', async (context) => {
  const dataFolder = await temporaryFolder();
  makeSmallDisk(dataFolder, context, 60);
  const server = await StandInServer.start();
  const host = await createHost({ dataFolder });
  const { support } = await host.files.folders();
  const supportPath = async (): Promise<string> => support;
  const catalog = new LiveCatalogDb({ host, supportPath });
  const clock = () => new Date('2026-03-05T12:00:00Z');
  const guides = new EpgRepository({ host, supportPath, http: host.http, clock });
  const readList = () => indexPlaylist(host, 's1', `${server.origin}/list`);
  const url = Address.parse(`${server.origin}/guide`) ?? Address.empty;
  const readGuide = () => guides.fetchGuide({ target: { id: 's1', url }, userAgent: 'test' });
  // The handlers look at this when a request comes, so raising it changes what the same addresses
  // serve.
  let count = FEW;
  server.serve('/list', () => ({ body: playlist(count) }));
  server.serve('/guide', () => ({ body: guide(count) }));
  const freeMb = (): number => {
    const { bavail, bsize } = statfsSync(support);
    return (bavail * bsize) / MB;
  };

  await readList();
  await readGuide();
  count = MANY;
  for (const readTooMuch of [readList, readGuide]) {
    const before = freeMb();
    let least = before;
    const watch = setInterval(() => {
      least = Math.min(least, freeMb());
    }, 1);
    // `finally` stops the timer and passes the rejection on to the check below.
    const reading = readTooMuch().finally(() => clearInterval(watch));
    await expect(reading).rejects.toMatchObject({ code: 'DISK_FULL' });
    expect(least).toBeGreaterThan(5);
    // `before` is measured anew for each reading, so each may leave at most 1 MB behind.
    expect(freeMb()).toBeGreaterThan(before - 1);
  }
  expect(await catalog.countBySources(['s1'])).toBe(FEW);
  expect(await countRows(await guides.database(), 'epg_programs')).toBe(FEW);
  await catalog.close();
  await host.close();
  await server.close();
});
