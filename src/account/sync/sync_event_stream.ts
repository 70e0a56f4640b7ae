import type { StartTimer } from '../../core/environment/timer.ts';
import { isJsonObject } from '../../platform/json/json_object.ts';
import { chunksOf } from '../../platform/streams/chunks_of.ts';
import { textLines } from '../../platform/streams/text_lines.ts';
import type { SyncApi } from './sync_api.ts';
import { randomBackoffMs } from './sync_backoff.ts';

const CEILINGS_MS = { first: 2000, last: 300_000 };
const DATA = 'data:';

interface SyncEventStreamOptions {
  readonly api: Pick<SyncApi, 'openEvents'>;
  readonly startTimer: StartTimer;
  readonly random?: () => number;
}

/** Hears at once when something of the account changed elsewhere. */
export class SyncEventStream {
  constructor(private readonly options: SyncEventStreamOptions) {}

  /** Goes on until the signal ends it, whatever becomes of each connection. It never fails. */
  async listen(onBump: () => void, signal: AbortSignal): Promise<void> {
    let attempt = 0;
    while (!signal.aborted) {
      try {
        for await (const _ of this.connect(signal)) {
          attempt = 0;
          onBump();
        }
      } catch {
        // The next connection may fare better, and changes are asked for every minute anyway.
      }
      if (!signal.aborted) await this.wait(reconnectDelay(++attempt, this.options.random), signal);
    }
  }

  private async *connect(signal: AbortSignal): AsyncGenerator<void> {
    const { body } = await this.options.api.openEvents(signal);
    for await (const lines of textLines(chunksOf(body))) {
      for (const line of lines) {
        if (line.startsWith(DATA) && isBump(line.slice(DATA.length))) yield;
      }
    }
  }

  private async wait(delayMs: number, signal: AbortSignal): Promise<void> {
    const isOver = new AbortController();
    await new Promise<void>((resolve) => {
      const stopTimer = this.options.startTimer(delayMs, resolve);
      const giveUp = () => {
        stopTimer();
        resolve();
      };
      signal.addEventListener('abort', giveUp, { signal: isOver.signal });
    });
    isOver.abort();
  }
}

/** Up to a ceiling that doubles, or all devices would come back at the same moment. */
export function reconnectDelay(attempt: number, random?: () => number): number {
  return randomBackoffMs(attempt, CEILINGS_MS, random);
}

/** Fails for a line that is none of the backend's. */
function isBump(text: string): boolean {
  const event = parsed(text);
  if (!isJsonObject(event) || event.type !== 'bump') return false;
  const { seq } = event;
  if (seq === undefined || seq === null) return false;
  if (typeof seq !== 'number') throw new TypeError('The member "seq" is not a number.');
  return true;
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
