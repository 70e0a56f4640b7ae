/*
 * Runs the repository on a temporary host and against a local HTTP server, then reads the tables
 * by SQL to see what a download left behind. A test sets the server's answer for a path, calls
 * fetchGuide, which takes the guide's id as path unless told otherwise, and compares rows of
 * epg_meta, epg_channels and epg_programs. Time comes from the shared variable now, which a test
 * moves by assigning to it. Host, server and repository are made anew before each test, so neither
 * rows nor disturbed answers reach the next one.
 */
import { access, mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startTemporaryHost, type TemporaryHost } from '../../../test/temporary_host.ts';
import { type GuidesPartner, startGuides } from '../../../test/world/guides/guides.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { Address } from '../../platform/address/address.ts';
import type { SqlRow } from '../../platform/host/databases.ts';
import type { HostHttp } from '../../platform/host/http.ts';
import { EpgRepository } from './epg_repository.ts';
import type { GuideProgress } from './import/guide_job.ts';

const start = new Date('2026-03-05T12:00:00Z');
/**
 * 20:00 UTC on that day, the start of the programme in guideOf, which is written there as 21:00
 * +0100. It is eight hours after start, not the same moment in another form.
 */
const startMs = 1_772_740_800_000;

let machine: TemporaryHost;
let guides: GuidesPartner;
let server: StandInServer;
let now: Date;
let repository: EpgRepository;

beforeEach(async () => {
  machine = await startTemporaryHost();
  server = await StandInServer.start();
  guides = startGuides(server);
  now = start;
  repository = createRepository(machine.host.http);
});

afterEach(async () => {
  await machine.end();
  await server.close();
});

function createRepository(http: HostHttp): EpgRepository {
  const { host, folder } = machine;
  const supportPath = async (): Promise<string> => join(folder, 'support');
  // The clock reads the variable at each call, so a test can move time without making a new
  // repository.
  return new EpgRepository({ host, http, supportPath, clock: () => now });
}

interface FetchOptions {
  readonly path?: string;
  readonly onProgress?: (progress: GuideProgress) => void;
}

function fetchGuide(id: string, { path = `/${id}`, onProgress }: FetchOptions = {}): Promise<void> {
  const url = Address.parse(server.origin + path) ?? Address.empty;
  return repository.fetchGuide({ target: { id, url }, userAgent: 'tv', onProgress });
}

/**
 * Asks the repository for its database each time, because a reset replaces the file, and this
 * query may be what opens the new one.
 */
async function rows(sql: string): Promise<SqlRow[]> {
  return (await repository.database()).query(sql);
}

/**
 * UNION drops duplicates, so a guide is listed once if it has a row in at least one of the three
 * tables. An empty result therefore proves that no leftovers stayed in any of them.
 */
async function storedGuides(): Promise<unknown[]> {
  const stored = await rows(`SELECT guide_id FROM epg_meta UNION SELECT guide_id FROM epg_channels
    UNION SELECT guide_id FROM epg_programs ORDER BY guide_id`);
  return stored.map((row) => row.guide_id);
}

/**
 * Several tests cut or change this text by pattern, such as the year 2026 or the whole channel
 * element, so a new wording here can change what they test.
 */
function guideOf(title: string): string {
  return `<tv><channel id="one"><display-name>One</display-name></channel>
    <programme start="20260305210000 +0100" stop="20260305220000 +0100" channel="one">
    <title>${title}</title></programme></tv>`;
}

test('a guide that is packed twice is stored, and its address without the password', async () => {
  // One layer of gzip belongs to the transfer, as the header says, and the other is the document's
  // own packing. Both must come off before the XML can be read.
  const body = gzipSync(gzipSync(guideOf('News')));
  server.serve('/get', { headers: { 'content-encoding': 'gzip' }, body });
  await fetchGuide('a', { path: '/get?username=anna&password=lamp&x=1' });

  expect(await rows('SELECT * FROM epg_programs')).toMatchObject([
    {
      guide_id: 'a',
      channel_key: 'one',
      title: 'News',
      start_ms: startMs,
      end_ms: startMs + 3.6e6,
    },
  ]);
  // The row keeps the address with its password emptied, while the user name and the other
  // parameters stay as they were.
  expect(await rows('SELECT * FROM epg_meta')).toEqual([
    {
      guide_id: 'a',
      updated_at_utc: '2026-03-05T12:00:00.000Z',
      channel_count: 1,
      program_count: 1,
      dropped_count: 0,
      fetched_url: `${server.origin}/get?username=anna&password=&x=1`,
      last_attempt_at_utc: '2026-03-05T12:00:00.000Z',
      last_error: null,
    },
  ]);
  expect(server.requests[0]?.headers).toMatchObject({
    'user-agent': 'tv',
    'accept-encoding': 'gzip',
  });
});

test.each(['guideUrl', 'packedGuideUrl'] as const)('a messy guide is read: %s', async (name) => {
  // The query further down looks for a programme that is on at this moment, so this test runs on
  // the real time instead of the fixed day.
  now = new Date();
  await fetchGuide('a', { path: new URL(guides[name]).pathname });
  const [count] = await rows('SELECT count(*) AS programmes FROM epg_programs');
  expect(count).toEqual({ programmes: 9 * 72 });
  expect(await rows("SELECT * FROM epg_channels WHERE channel_id = 'channel5.example'")).toEqual([
    {
      guide_id: 'a',
      channel_id: 'channel5.example',
      display_names: 'Forêt Bleue\nForêt Bleue & more',
      icon_url: null,
    },
  ]);
  // BETWEEN includes both ends, so 1 is taken from the end: a programme that ends exactly now
  // doesn't count beside the one that begins now.
  const onAir = await rows(`SELECT * FROM epg_programs
    WHERE channel_key = 'channel5.example' AND ${now.getTime()} BETWEEN start_ms AND end_ms - 1`);
  // XML entities are resolved before storing, but the web page's &nbsp; is stored as it came. Such
  // names are resolved only when programmes are read for display.
  expect(onAir).toMatchObject([
    {
      description: 'With <guests> & music, live&nbsp;from the quay',
      genre: 'Magazine',
      rating: '-10',
    },
  ]);
});

test('what is stored stays when a later guide has no channel, no programme, or its server fails', async () => {
  server.serve('/a', { body: guideOf('News') });
  await fetchGuide('a');
  now = new Date('2026-03-06T12:00:00Z');
  // The first four answers arrive whole but hold nothing usable: no channel, no programme, only
  // programmes a year old, or no text at all. The other two fail on the way, by status or because
  // the packed data break off after 60 bytes.
  const answers = [
    [{ body: guideOf('Empty').replace(/<channel.*channel>/s, '') }, 'EPG_EMPTY'],
    [{ body: guideOf('Gone').replace(/<programme.*programme>/s, '') }, 'EPG_EMPTY'],
    [{ body: guideOf('Old').replaceAll('2026', '2025') }, 'EPG_EMPTY'],
    [{ body: '' }, 'EPG_EMPTY'],
    [{ status: 403 }, 'EPG_HTTP_403'],
    [{ body: gzipSync(guideOf('Half')).subarray(0, 60) }, 'Z_BUF_ERROR'],
  ] as const;
  for (const [answer, code] of answers) {
    // The disturbance takes the place of the good answer until repair is called, so each failure
    // is tried on its own against the same stored guide.
    const repair = server.disturb('/a', { answer });
    await expect(fetchGuide('a')).rejects.toMatchObject({ name: 'StorageError', code });
    repair();
  }
  expect(await rows('SELECT title FROM epg_programs')).toEqual([{ title: 'News' }]);
  // A failed attempt moves only the time of the attempt and the error, here that of the last
  // answer in the list. The time and the counts still describe the data that are kept.
  expect(await rows('SELECT * FROM epg_meta')).toMatchObject([
    {
      updated_at_utc: '2026-03-05T12:00:00.000Z',
      last_attempt_at_utc: '2026-03-06T12:00:00.000Z',
      last_error: expect.stringContaining('unexpected end of file') as unknown,
      program_count: 1,
    },
  ]);
});

test('programmes that are long over no longer keep a guide without any from being stored', async () => {
  server.serve('/a', { body: guideOf('News') });
  await fetchGuide('a');
  server.disturb('/a', { answer: { body: '<tv><channel id="one"/></tv>' } });
  // The stored programme ended on 5 March at 21:00 UTC. One second before seven days have passed
  // it still counts as worth keeping, so the empty guide is refused; at exactly seven days it is
  // accepted.
  now = new Date('2026-03-12T20:59:59Z');
  await expect(fetchGuide('a')).rejects.toMatchObject({ code: 'EPG_EMPTY' });
  now = new Date('2026-03-12T21:00:00Z');
  await fetchGuide('a');
  expect(await rows('SELECT title FROM epg_programs')).toEqual([]);
});

test('programmes are stored by channel and start, whatever their order was', async () => {
  const hours = [23, 21, 22];
  const programmes = ['two', 'one'].flatMap((channel) =>
    hours.map(
      (hour) =>
        `<programme start="20260305${hour}0000" stop="20260306000000" channel="${channel}"><title>${hour}</title></programme>`,
    ),
  );
  // Channel two comes first and the hours are mixed, so the order of arrival differs from the
  // expected one in both parts. Channel two also has no channel element, and its programmes are
  // stored all the same.
  server.serve('/a', { body: guideOf('20').replace('</tv>', `${programmes.join('')}</tv>`) });
  await fetchGuide('a');
  // The order of rowid is the order of insertion, which shows that the rows were sorted before
  // they were written and not just by a query.
  const stored = await rows('SELECT channel_key, title FROM epg_programs ORDER BY rowid');
  expect(stored.map((row) => `${row.channel_key} ${row.title}`)).toEqual([
    'one 20',
    'one 21',
    'one 22',
    'one 23',
    'two 21',
    'two 22',
    'two 23',
  ]);
});

test('a guide that never came has its failure and no time', async () => {
  // The server was given no answer for this path, so it replies with 404.
  await expect(fetchGuide('a')).rejects.toThrow('EPG_HTTP_404');
  const [meta] = await rows('SELECT * FROM epg_meta');
  expect(meta).toMatchObject({ updated_at_utc: '', channel_count: 0, fetched_url: null });
});

test('guides come one after the other, and each only once for all who ask meanwhile', async () => {
  const asked: string[] = [];
  server.serve(/^\/[abc]$/, ({ path }) => {
    asked.push(path);
    return path === '/a' ? { status: 500 } : { body: guideOf(path) };
  });
  // The four calls start together. The failure of a must not stop those queued behind it, and the
  // second call for b shares the download of the first, so the server sees three requests.
  const outcomes = await Promise.allSettled(['a', 'b', 'b', 'c'].map((id) => fetchGuide(id)));
  expect(outcomes.map(({ status }) => status)).toEqual([
    'rejected',
    'fulfilled',
    'fulfilled',
    'fulfilled',
  ]);
  expect(asked).toEqual(['/a', '/b', '/c']);
  // Guide a has no data, but its failure left a row in epg_meta. That row is what gets it found
  // and deleted along with b.
  await repository.deleteGuidesExcept(new Set(['c']));
  expect(await storedGuides()).toEqual(['c']);
});

test('a guide of which only a part could be deleted is downloaded again', async () => {
  server.serve('/a', { body: guideOf('News') });
  await fetchGuide('a');
  const target = { id: 'a', url: Address.parse(`${server.origin}/a`) ?? Address.empty };
  expect(await repository.guideStatuses([target])).toMatchObject([{ state: 'ready' }]);
  // The trigger lets the deletion fail at the meta row, after the programmes have already been
  // removed outside the transaction.
  await (
    await repository.database()
  ).execute(`CREATE TRIGGER stop BEFORE DELETE ON epg_meta
    BEGIN SELECT RAISE(ABORT, 'no room'); END`);
  await expect(repository.deleteGuide('a')).rejects.toThrow('no room');
  expect(await rows('SELECT * FROM epg_programs')).toEqual([]);
  // The guide's time was cleared before its programmes were deleted, so the surviving row reads as
  // stale and not as a fresh guide without programmes.
  expect(await repository.guideStatuses([target])).toMatchObject([{ state: 'stale' }]);
});

test('a guide that is deleted while it arrives does not come back', async () => {
  // Spaces after the closing tag make the download long enough to be interrupted, while the only
  // programme has already been read.
  server.serve('/a', { body: guideOf('News').padEnd(3_000_000) });
  server.disturb('/a', { bytesPerSecond: 30_000_000 });
  let deleted: Promise<void> | undefined;
  const onProgress = vi.fn(() => {
    // Progress can be reported more than once; the assignment starts the deletion at the first
    // report only.
    deleted ??= repository.deleteGuide('a');
  });
  await expect(fetchGuide('a', { onProgress })).rejects.toMatchObject({ name: 'AbortError' });
  expect(onProgress).toHaveBeenCalledWith({
    receivedBytes: expect.any(Number) as unknown,
    totalBytes: 3_000_000,
    programmeCount: 1,
  });
  await deleted;
  // Not even a meta row is left: the broken-off download records no failure for the deleted guide.
  expect(await storedGuides()).toEqual([]);
  await fetchGuide('a');
  expect(await storedGuides()).toEqual(['a']);
});

test('what is stored stays when a later refresh is broken off', async () => {
  server.serve('/a', { body: guideOf('News') });
  await fetchGuide('a');
  now = new Date(startMs + 1);
  // This promise never settles, so the answer hangs until the client gives up.
  server.disturb('/a', { until: new Promise(() => undefined) });
  const refresh = fetchGuide('a');
  // The second request must have reached the server, or the cancelling would not meet a download
  // that is under way.
  await vi.waitFor(() => expect(server.requestsTo('/a')).toHaveLength(2));
  repository.cancelRefreshesExcept([]);
  await expect(refresh).rejects.toMatchObject({ name: 'AbortError' });
  expect(await storedGuides()).toEqual(['a']);
});

test('a reset deletes the file, and the next use makes a new one without old leftovers', async () => {
  const path = join(machine.folder, 'support', 'orvy_epg');
  server.serve('/a', { body: guideOf('News') });
  await fetchGuide('a');
  await repository.reset();
  await expect(access(path)).rejects.toThrow('ENOENT');

  // A folder and a file with the same ending are put where the database will be. Opening it, which
  // the next query does, removes the file and leaves the folder alone.
  await mkdir(join(path, 'folder.json'), { recursive: true });
  await writeFile(join(path, 'guide.json'), '{}');
  expect(await storedGuides()).toEqual([]);
  expect((await machine.host.files.list(path)).filter((name) => name.endsWith('.json'))).toEqual([
    'folder.json',
  ]);
});

test('an address outside the web is fetched as a whole, and read by the rules for documents', async () => {
  // Both programmes have the same channel and times, and only the one whose first title has text
  // is expected in the table. The name is put together across the nested element, to One.
  const document = `<tv><channel id="one"><display-name>O<b>n</b>e</display-name></channel>
    ${programmeOf('<title/><title>Second</title>')}
    ${programmeOf('<title>News</title><rating>16</rating>')}</tv>`;
  server.serve('/guide', {
    headers: { 'content-type': 'text/xml; charset=utf-8' },
    body: document,
  });
  const { http } = machine.host;
  repository = createRepository({
    // The server stands behind the unusual scheme: box:/guide becomes its origin followed by
    // /guide just before sending, so the repository itself sees only the box address.
    send: (request) => http.send({ ...request, url: request.url.replace('box:', server.origin) }),
  });
  const url = Address.parse('box:/guide') ?? Address.empty;
  await repository.fetchGuide({ target: { id: 'a', url }, userAgent: 'tv' });
  expect(await rows('SELECT title, rating FROM epg_programs')).toEqual([
    { title: 'News', rating: '16' },
  ]);
  expect(await rows('SELECT display_names FROM epg_channels')).toEqual([{ display_names: 'One' }]);
});

function programmeOf(content: string): string {
  return `<programme start="20260305210000" stop="20260305220000" channel="one">${content}</programme>`;
}
