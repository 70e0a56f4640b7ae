import type { Address } from '../../../platform/address/address.ts';
import type { PastProgramme } from '../../adapters/source_adapter.ts';
import type { LiveChannel } from '../../offer/live_channel.ts';
import { channelAddressParts } from './stream_addresses.ts';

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

  const parts = channelAddressParts(streamUrl);
  if (!parts) return undefined;
  const { folders, username, password, id } = parts;
  const minutes = Math.min(Math.max(Math.trunc(durationMs / MS_PER_MINUTE), 1), LONGEST_MINUTES);
  const time = timeText(start, timeZone);
  const path = [...folders, 'timeshift', username, password, minutes, time, `${id}.ts`];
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
