/*
 * Times how the Xtream client reads a list of 200,000 live streams and compares that with a bare
 * JSON.parse of the same text. Each round does both, one after the other, and yields a ratio and
 * the longest stretch that held up the event loop. The medians of eleven rounds are reported, and
 * both readers check that the list arrived whole.
 */
import type { Host } from '../src/platform/host/host.ts';
import { XtreamClient } from '../src/sources/xtream/client/xtream_client.ts';
import { startTemporaryHost } from '../test/temporary_host.ts';
import type { Measurement } from '../tools/measurement.ts';
import { median } from './median.ts';
import { serveInThread } from './serve_in_thread.ts';
import { watchTasks } from './watch_tasks.ts';

const STREAM_COUNT = 200_000;
const ROUNDS = 11;

/** How fast the app reads the live streams of a large panel, and whether it stays awake meanwhile. */
export async function measure(): Promise<Measurement[]> {
  const text = makeList();
  const panel = await serveInThread(new TextEncoder().encode(text));
  const { host, end } = await startTemporaryHost();
  const ratios: number[] = [];
  const longestTasks: number[] = [];
  try {
    // In turns, because other programs disturb both alike.
    for (let round = 0; round < ROUNDS; round++) {
      const parsing = parse(text);
      const { duration, longest } = await read(host, panel.url);
      // Reading in 300 ms what parses in 200 ms gives 1.5. The ratio lets one limit serve on
      // slower and faster machines.
      ratios.push(duration / parsing);
      longestTasks.push(longest);
    }
  } finally {
    await end();
    await panel.close();
  }
  return [
    {
      name: "A panel's list of 200,000 streams read, against JSON.parse of its text",
      value: median(ratios),
      unit: 'times',
      atMost: 2,
    },
    {
      name: "Longest task of the app's event loop meanwhile",
      value: median(longestTasks),
      unit: 'ms',
      atMost: 50,
    },
  ];
}

function parse(text: string): number {
  const start = performance.now();
  const items = JSON.parse(text) as unknown[];
  const duration = performance.now() - start;
  // Checked once the clock has stopped, so the check costs no measured time.
  if (items.length !== STREAM_COUNT) throw new Error('The list is not whole.');
  return duration;
}

async function read(host: Host, baseUrl: string): Promise<{ duration: number; longest: number }> {
  const config = { baseUrl, username: 'anna', password: 'lamp' };
  // A new client for each round, so none starts with what an earlier one holds.
  const client = XtreamClient.fromConfig(config, { userAgent: 'bench', timeoutMs: 60_000 }, host);
  const watch = watchTasks();
  const start = performance.now();
  const items = await client.getList('get_live_streams');
  const duration = performance.now() - start;
  if (items.length !== STREAM_COUNT) throw new Error('The list is not whole.');
  // Ending the watch counts the stretch since its last turn, too, and stops it from scheduling
  // itself on and on.
  return { duration, longest: watch.end() };
}

/** Panels escape slashes and all letters beyond ASCII. */
function makeList(): string {
  const streams = Array.from({ length: STREAM_COUNT }, (_, index) => makeStream(index + 1));
  // JSON.stringify leaves slashes and î as they are, so they are escaped in its text. Another
  // letter beyond ASCII in makeStream would need a replacement of its own.
  return JSON.stringify(streams)
    .replaceAll('/', String.raw`\/`)
    .replaceAll('î', String.raw`\u00ee`);
}

/**
 * Values vary as the number does: stream 3 has no guide channel, category 3 both as text and in a
 * list, and tv_archive 1. Categories repeat after 300 streams.
 */
function makeStream(number: number): Record<string, unknown> {
  return {
    num: number,
    name: `FR| Chaîne ${number} HD`,
    stream_type: 'live',
    stream_id: 10_000 + number,
    stream_icon: `http://panel.example/logos/${number}.png`,
    epg_channel_id: number % 3 ? `channel${number}.example` : null,
    added: '1700000000',
    is_adult: '0',
    category_id: String(number % 300),
    category_ids: [number % 300],
    custom_sid: null,
    tv_archive: number % 2,
    direct_source: '',
    tv_archive_duration: '7',
  };
}
