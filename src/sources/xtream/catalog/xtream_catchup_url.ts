import type { Address } from '../../../platform/address/address.ts';
import type { PastProgramme } from '../../adapters/source_adapter.ts';
import type { LiveChannel } from '../../offer/live_channel.ts';
import { looseInt } from '../client/json_fields.ts';

const MS_PER_MINUTE = 60_000;
const MS_PER_DAY = 86_400_000;
const LONGEST_MINUTES = 1440;

/** Where a past programme of a panel's channel plays; none when it can't be replayed. */
export function xtreamCatchupUrl(
  channel: Pick<LiveChannel, 'streamUrl' | 'catchupDays' | 'catchupSource'>,
  { start, durationMs, now }: PastProgramme,
): Address | undefined {
  const { streamUrl, catchupDays, catchupSource: timeZone } = channel;
  const ageMs = now.getTime() - start.getTime();
  if (catchupDays !== undefined && (ageMs < 0 || ageMs > catchupDays * MS_PER_DAY))
    return undefined;

  const segments = streamUrl.path.split('/').filter(Boolean);
  const [username, password, file] = segments.slice(-3);
  if (username === undefined || password === undefined || file === undefined) return undefined;
  if (segments.length > 3 && segments.at(-4) !== 'live') return undefined;
  const id = looseInt(file.split('.')[0]);
  if (id === undefined) return undefined;

  const minutes = Math.min(Math.max(Math.trunc(durationMs / MS_PER_MINUTE), 1), LONGEST_MINUTES);
  const before = segments.slice(0, -4);
  const time = timeText(start, timeZone);
  const path = [...before, 'timeshift', username, password, minutes, time, `${id}.ts`];
  return streamUrl.withPath(`/${path.join('/')}`);
}

/** Like "2026-03-05:07-04", as the panel's clock showed it. */
function timeText(time: Date, timeZone: string | undefined): string {
  const [year, month, day, hour, minute] = clockOf(timeZone).format(time).split(/\D+/);
  return `${year}-${month}-${day}:${hour}-${minute}`;
}

function clockOf(timeZone = 'UTC'): Intl.DateTimeFormat {
  try {
    // Sweden writes the year first.
    return new Intl.DateTimeFormat('sv', {
      timeZone,
      dateStyle: 'short',
      timeStyle: 'short',
    });
  } catch {
    // No such zone.
    return clockOf();
  }
}
