import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Measurement } from '../tools/measurement.ts';
import { makeBrowser, openEmptyPage, seeFirstPaint, startApp } from './time_to_picture.ts';

const STARTS = 8;

/** How long people wait for the first page when they start Orvy again, against the bare browser. */
export async function measure(): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'orvy_bench_'));
  const browser = await makeBrowser(folder);
  const app: number[] = [];
  const scripts: number[] = [];
  const empty: number[] = [];
  try {
    // The first start fills the browser's caches and the data folder.
    for (let start = 0; start <= STARTS; start++) {
      const seen = await startApp(folder, browser, seeFirstPaint('http:'));
      if (start > 0) app.push(seen.ms);
      scripts.push(seen.scripts);
      empty.push(await openEmptyPage(folder, browser));
    }
  } finally {
    await rm(folder, { recursive: true, maxRetries: 5 });
  }
  return [
    {
      name: "A second start until the app's first page, against an empty page",
      // The best of each: other programs disturb both alike.
      value: Math.min(...app) / Math.min(...empty),
      unit: 'times',
      atMost: 3,
    },
    {
      name: 'Scripts until that page',
      value: Math.max(...scripts),
      unit: 'files',
      atMost: 2,
    },
  ];
}
