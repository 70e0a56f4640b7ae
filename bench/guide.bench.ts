/*
 * Makes a large XMLTV guide in memory, then times how long EpgRepository takes to download, read
 * and store it, against saxes merely parsing the same bytes. The rounds yield the ratio of the two
 * best times. One further import runs under a watch for long tasks of the event loop, and at the
 * end the stored programmes are counted.
 */
import { SaxesParser } from 'saxes';
import { EpgRepository } from '../src/live/epg/epg_repository.ts';
import { Address } from '../src/platform/address/address.ts';
import { startTemporaryHost } from '../test/temporary_host.ts';
import type { Measurement } from '../tools/measurement.ts';
import { serveInThread } from './serve_in_thread.ts';
import { watchTasks } from './watch_tasks.ts';

const CHANNEL_COUNT = 900;
const PROGRAMMES_OF_CHANNEL = 300;
const CHUNK_BYTES = 65_536;
const ROUNDS = 5;

/**
 * Serves as the clock of the repository and as the middle of the programme times, so the guide is
 * equally current on whatever day this runs.
 */
const now = new Date('2026-03-05T20:00:00Z');
const HOUR_MS = 3_600_000;

/** How fast a guide is downloaded, read and stored, and whether the app stays awake meanwhile. */
export async function measure(): Promise<Measurement[]> {
  const guide = new TextEncoder().encode(makeGuide());
  const server = await serveInThread(guide);
  const { host, end } = await startTemporaryHost();
  const supportPath = async (): Promise<string> => (await host.files.folders()).support;
  const repository = new EpgRepository({ host, http: host.http, supportPath, clock: () => now });
  const url = Address.parse(`${server.url}/guide.xml`) ?? Address.empty;
  const importGuide = (): Promise<void> =>
    repository.fetchGuide({ target: { id: 'guide', url }, userAgent: 'bench' });
  const readings: number[] = [];
  const imports: number[] = [];
  let longestTask = Infinity;
  try {
    // In turns: other programs disturb both alike.
    for (let round = 0; round < ROUNDS; round++) {
      // Parses synchronously and is finished before the import starts, so the two don't compete.
      readings.push(readAlone(guide));
      const start = performance.now();
      await importGuide();
      imports.push(performance.now() - start);
    }
    // Apart from the rest, since watching keeps a whole core busy.
    const watch = watchTasks();
    await importGuide();
    longestTask = watch.end();
    // The same guide has been imported six times by now, yet the count must be that of one, so
    // this also shows that an import doesn't add to the last.
    await checkStored(repository);
  } finally {
    await end();
    await server.close();
  }
  // In millions of bytes, and only for the name of the measurement.
  const size = Math.round(guide.length / 1e6);
  return [
    {
      name: `A guide of ${size} MB imported, against saxes only reading it`,
      // The best of each, since a disturbed one tells of others.
      value: Math.min(...imports) / Math.min(...readings),
      unit: 'times',
      atMost: 3,
    },
    {
      name: "Longest task of the app's event loop during the import",
      value: longestTask,
      unit: 'ms',
      atMost: 50,
    },
  ];
}

/**
 * Sets the lower bound: decoding and parsing, with nothing kept but two counters. These prove that
 * the parser really delivered the elements and their text.
 */
function readAlone(guide: Uint8Array): number {
  const start = performance.now();
  const parser = new SaxesParser();
  const decoder = new TextDecoder();
  let programmes = 0;
  let letters = 0;
  parser.on('opentag', ({ name }) => {
    if (name === 'programme') programmes++;
  });
  parser.on('text', (text) => {
    letters += text.length;
  });
  for (let at = 0; at < guide.length; at += CHUNK_BYTES) {
    // A chunk can end in the middle of a character, such as the two bytes of "î". With the stream
    // option the decoder keeps the first part for the next chunk instead of replacing it.
    parser.write(decoder.decode(guide.subarray(at, at + CHUNK_BYTES), { stream: true }));
  }
  parser.close();
  const duration = performance.now() - start;
  // Expects 900 times 300, thus 270,000 programmes.
  if (programmes !== CHANNEL_COUNT * PROGRAMMES_OF_CHANNEL || letters === 0) {
    throw new Error('The guide was not read.');
  }
  return duration;
}

async function checkStored(repository: EpgRepository): Promise<void> {
  const database = await repository.database();
  const [row] = await database.query('SELECT count(*) AS count FROM epg_programs');
  if (row?.count !== CHANNEL_COUNT * PROGRAMMES_OF_CHANNEL) throw new Error('Not all was stored.');
}

function makeGuide(): string {
  const channels = Array.from(
    { length: CHANNEL_COUNT },
    (_, channel) => `channel${channel}.example`,
  );
  // All channels stand before the first programme, and the programmes follow channel by channel,
  // each in order of time.
  return [
    '<?xml version="1.0" encoding="UTF-8"?>\n<tv generator-info-name="bench">',
    ...channels.map((id, index) => makeChannel(id, index)),
    ...channels.flatMap((id) =>
      Array.from({ length: PROGRAMMES_OF_CHANNEL }, (_, index) => makeProgramme(id, index)),
    ),
    '</tv>',
  ].join('\n');
}

function makeChannel(id: string, number: number): string {
  return `  <channel id="${id}">
    <display-name lang="fr">Chaîne ${number}</display-name>
    <icon src="http://guide.example/logos/${number}.png" />
  </channel>`;
}

function makeProgramme(channel: string, number: number): string {
  // Half of the programmes start before the fixed time: number 0 starts 150 hours earlier, number
  // 150 exactly then, and number 299 starts 149 hours later. Each lasts an hour and ends where the
  // next begins.
  const startMs = now.getTime() + (number - PROGRAMMES_OF_CHANNEL / 2) * HOUR_MS;
  return `  <programme start="${timeText(startMs)}" stop="${timeText(startMs + HOUR_MS)}" channel="${channel}">
    <title lang="fr">Le phare de la pointe n° ${number}</title>
    <sub-title lang="fr">Épisode ${number}</sub-title>
    <desc lang="fr">Au bout de la jetée, la gardienne du phare reçoit une lettre qu&apos;elle n&apos;attendait plus. Pendant que la tempête monte &amp; que le village s&apos;inquiète, deux frères reprennent la mer pour la dernière fois.</desc>
    <credits>
      <director>Ada Quill</director>
      <actor role="La gardienne">Ines Moreau</actor>
      <actor>Tom Harbour</actor>
    </credits>
    <date>${1990 + (number % 35)}</date>
    <category lang="fr">Série</category>
    <category lang="fr">Drame</category>
    <icon src="http://guide.example/pictures/${channel}/${number}.jpg" />
    <episode-num system="onscreen">S01E${number}</episode-num>
    <rating system="CSA">
      <value>-10</value>
    </rating>
  </programme>`;
}

/**
 * Drops all but the digits of the ISO text and keeps 14 of them, without the milliseconds:
 * 2026-03-05T20:00:00.000Z becomes "20260305200000 +0000". The offset is right because toISOString
 * writes UTC.
 */
function timeText(ms: number): string {
  return `${new Date(ms).toISOString().replace(/\D/g, '').slice(0, 14)} +0000`;
}
