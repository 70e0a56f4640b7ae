import type { MpvCore } from './mpv_core.ts';

const ENOUGH_SECONDS = 3;

const NAMES = [
  'idle-active',
  'demuxer-cache-idle',
  'seeking',
  'paused-for-cache',
  'demuxer-cache-duration',
];

/** Whether what is open waits for data, or soon will. All that is loaded, or as much as it keeps, is enough. */
export async function lacksData(core: Pick<MpvCore, 'getProperty'>): Promise<boolean> {
  const texts = await Promise.all(NAMES.map((name) => core.getProperty(name)));
  const [isIdle, isLoaded, isSeeking, isWaiting, seconds] = texts;
  if (isIdle === 'yes' || isLoaded === 'yes') return false;
  // "seeking" has no value until the film is open, and holds until its first picture.
  return isSeeking !== 'no' || isWaiting === 'yes' || Number(seconds) < ENOUGH_SECONDS;
}
