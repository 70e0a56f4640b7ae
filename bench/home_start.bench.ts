import { rm } from 'node:fs/promises';
import type { Measurement } from '../tools/measurement.ts';
import { importAppCode } from './import_app_code.ts';
import type { LongUsedDevice } from './long_used_device.ts';
import { makeBrowser, openEmptyPage, seeRows, startApp } from './time_to_picture.ts';

const STARTS = 6;
const ROWS = [
  'Continue watching',
  'Favorites',
  'Movies from your sources',
  'Series from your sources',
];

/** How long people wait for their own home when they start Orvy again and the network is away. */
export async function measure(): Promise<Measurement[]> {
  const { device } = await importAppCode<{ readonly device: LongUsedDevice }>(
    './bench/long_used_device.ts',
  );
  const { folder, backendUrl } = device;
  const browser = await makeBrowser(folder);
  const app: number[] = [];
  const empty: number[] = [];
  try {
    const words = ['--backend', backendUrl, '--surface', 'tv'];
    // The first start fills the browser's caches.
    for (let start = 0; start <= STARTS; start++) {
      const { ms } = await startApp(folder, browser, seeRows(ROWS), words);
      if (start > 0) app.push(ms);
      empty.push(await openEmptyPage(folder, browser));
    }
  } finally {
    await rm(folder, { recursive: true, maxRetries: 5 });
  }
  return [
    {
      name: 'A second start until the rows of a signed-in profile, without a network',
      // The best of each: other programs disturb both alike.
      value: Math.min(...app) / Math.min(...empty),
      unit: 'times',
      atMost: 3.8,
    },
  ];
}
