import type { LiveChannel } from '../../live/catalog/live_channel.ts';

const KEPT_MS = 300_000;

type Channels = readonly LiveChannel[];

/** The live channels of playlists read lately or just being read. */
export class M3uCatalogCache {
  private readonly running = new Map<string, Promise<Channels>>();
  private readonly kept = new Map<
    string,
    { readonly channels: Channels; readonly readAtMs: number }
  >();

  constructor(private readonly nowMs = (): number => Date.now()) {}

  /** Reads only when nobody has done so lately; equal keys share one reading. */
  async get(key: string, read: () => Promise<Channels>): Promise<Channels> {
    const kept = this.kept.get(key);
    if (kept && this.nowMs() - kept.readAtMs <= KEPT_MS) return kept.channels;
    const running = this.running.get(key);
    if (running) return running;
    const reading = this.readAndKeep(key, read).finally(() => this.running.delete(key));
    this.running.set(key, reading);
    return reading;
  }

  private async readAndKeep(key: string, read: () => Promise<Channels>): Promise<Channels> {
    const channels = await read();
    this.kept.set(key, { channels, readAtMs: this.nowMs() });
    return channels;
  }
}

/** Of the whole process, whichever adapter asks. */
export const sharedCatalogCache = new M3uCatalogCache();
