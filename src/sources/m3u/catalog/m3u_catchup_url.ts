import { Address } from '../../../platform/address/address.ts';
import type { PastProgramme } from '../../adapters/source_adapter.ts';
import type { LiveChannel } from '../../offer/live_channel.ts';
import { resolveReference } from './resolve_reference.ts';

const MS_PER_DAY = 86_400_000;
const SECONDS_PER_DAY = 86_400;
const WEB_ADDRESS = /^https?:\/\//;
const TIME_PARAMETER = /^l?utc(?:=|$)/;

type CatchupChannel = Pick<
  LiveChannel,
  'streamUrl' | 'catchupDays' | 'catchupType' | 'catchupSource'
>;

/** Where a past programme of a playlist's channel plays; none when it can't be replayed. */
export function m3uCatchupUrl(
  { streamUrl, catchupDays, catchupType, catchupSource }: CatchupChannel,
  programme: PastProgramme,
): Address | undefined {
  const ageMs = programme.now.getTime() - programme.start.getTime();
  if (catchupDays === undefined || ageMs < 0 || ageMs > catchupDays * MS_PER_DAY) return undefined;
  const template = catchupSource?.trim();
  if (template) return templateAddress(streamUrl, filledIn(template, programme));
  return catchupType?.toLowerCase() === 'flussonic'
    ? flussonicAddress(streamUrl, programme)
    : addressWithTimes(streamUrl, programme);
}

function templateAddress(stream: Address, text: string): Address | undefined {
  return WEB_ADDRESS.test(text) ? Address.parse(text) : resolveReference(stream, text);
}

function filledIn(template: string, { start, durationMs }: PastProgramme): string {
  const from = seconds(start.getTime());
  const to = seconds(start.getTime() + durationMs);
  const [year, month, day, hour, minute, second] = start.toISOString().split(/\D/);
  const fields = {
    '{utc}': from,
    '${start}': from,
    '{utcend}': to,
    '${end}': to,
    '{lutc}': to,
    '${timestamp}': to,
    '{duration}': to - from,
    '${offset}': to - from,
    '{Y}': year,
    '{m}': month,
    '{d}': day,
    '{H}': hour,
    '{M}': minute,
    '{S}': second,
  };
  return Object.entries(fields).reduce(
    (text, [field, value]) => text.replaceAll(field, String(value)),
    template,
  );
}

/** The archive lies beside the stream, named after the programme's start and length. */
function flussonicAddress(stream: Address, programme: PastProgramme): Address | undefined {
  const segments = stream.path.split('/').filter(Boolean);
  const name = segments.pop();
  if (name === undefined) return undefined;
  const length = Math.min(Math.max(seconds(programme.durationMs), 1), SECONDS_PER_DAY);
  const extension = name.endsWith('.ts') ? 'ts' : 'm3u8';
  const archive = `archive-${seconds(programme.start.getTime())}-${length}.${extension}`;
  return stream.withPath(`/${[...segments, archive].join('/')}`);
}

function addressWithTimes(stream: Address, { start, now }: PastProgramme): Address | undefined {
  const others = (stream.query ?? '')
    .split('&')
    .filter((parameter) => parameter !== '' && !TIME_PARAMETER.test(parameter));
  const times = [`utc=${seconds(start.getTime())}`, `lutc=${seconds(now.getTime())}`];
  const [place = ''] = String(stream).split(/[?#]/);
  return Address.parse(`${place}?${[...others, ...times].join('&')}`);
}

function seconds(ms: number): number {
  return Math.floor(ms / 1000);
}
