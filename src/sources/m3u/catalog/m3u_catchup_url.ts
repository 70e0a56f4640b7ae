/*
 * Works out where a past programme of a playlist channel plays, without asking any server. After
 * the age check, the channel's type and template decide: the archive of a panel, a filled-in
 * template, a Flussonic archive, or the stream's address with `utc` and `lutc` added. A filled-in
 * template that is a web address stands by itself; other text is appended to the stream or
 * resolved against it. Where no address can be made, the result is undefined.
 */
import { Address } from '../../../platform/address/address.ts';
import type { PastProgramme } from '../../adapters/source_adapter.ts';
import type { LiveChannel } from '../../offer/live_channel.ts';
import { withoutHeaders } from '../../offer/stream_request.ts';
import { xtreamCatchupUrl } from '../../xtream/catalog/xtream_catchup_url.ts';
import { resolveReference } from '../client/resolve_reference.ts';

const MS_PER_DAY = 86_400_000;
const SECONDS_PER_DAY = 86_400;
const WEB_ADDRESS = /^https?:\/\//;
/**
 * Matches the whole name, with or without a value: `utc=1` and `lutc`, but not `utcend=1`.
 */
const TIME_PARAMETER = /^l?utc(?:=|$)/;
/** "{utc}" or "${utc}"; a length may name its unit in seconds, as in "{duration:60}". */
const FIELD = /\$?\{(\w+)(?::([1-9]\d*))?\}/g;

type CatchupChannel = Pick<
  LiveChannel,
  'streamUrl' | 'catchupDays' | 'catchupType' | 'catchupSource'
>;

/** Whether a panel plays the channel's past programmes: those are found by the clock of that panel. */
export function isArchiveOfPanel({ catchupType, catchupSource }: CatchupChannel): boolean {
  // A template takes precedence over the type 'xc'; one made of blanks counts as none.
  return catchupType?.toLowerCase() === 'xc' && !catchupSource?.trim();
}

/** Where a past programme of a playlist's channel plays; none when it can't be replayed. */
export function m3uCatchupUrl(
  channel: CatchupChannel,
  programme: PastProgramme,
  panelTimeZone?: string,
): Address | undefined {
  const { catchupDays, catchupSource } = channel;
  const ageMs = programme.now.getTime() - programme.start.getTime();
  // The age runs from the start of the programme, and the limit itself still passes: with 3 days,
  // exactly 72 hours can be replayed.
  if (catchupDays === undefined || ageMs < 0 || ageMs > catchupDays * MS_PER_DAY) return undefined;
  // Headers written behind the address, as in `a.ts|Referer=b`, must go first, or whatever is
  // added below would land after them.
  const streamUrl = withoutHeaders(channel.streamUrl);
  if (isArchiveOfPanel(channel)) {
    // In this call `catchupSource` carries the panel's time zone; the channel has no template of
    // its own at this point.
    return xtreamCatchupUrl({ streamUrl, catchupDays, catchupSource: panelTimeZone }, programme);
  }
  const type = channel.catchupType?.toLowerCase();
  const text = filledIn(catchupSource?.trim() ?? '', programme);
  if (WEB_ADDRESS.test(text)) return Address.parse(text);
  if (text !== '')
    return type === 'append' ? appended(streamUrl, text) : resolveReference(streamUrl, text);
  return type === 'flussonic'
    ? flussonicAddress(streamUrl, programme)
    : addressWithTimes(streamUrl, programme);
}

function filledIn(template: string, { start, durationMs, now }: PastProgramme): string {
  const from = seconds(start.getTime());
  const to = seconds(start.getTime() + durationMs);
  // The ISO text is in UTC and padded with zeros: 2026-03-05T20:00:00.900Z gives 2026, 03, 05, 20,
  // 00 and 00.
  const [year = '', month = '', day = '', hour = '', minute = '', second = ''] = start
    .toISOString()
    .split(/\D/);
  const fields = new Map<string, number | string>([
    ['utc', from],
    ['start', from],
    ['utcend', to],
    ['end', to],
    ['lutc', to],
    ['timestamp', to],
    ['now', seconds(now.getTime())],
    ['duration', to - from],
    ['offset', seconds(now.getTime()) - from],
    ['Y', year],
    ['m', month],
    ['d', day],
    ['H', hour],
    ['M', minute],
    ['S', second],
  ]);
  // This form alone means the length of the programme.
  const text = template.replaceAll('${offset}', '${duration}');
  // An unknown name keeps the field as written. Numbers are divided by the unit and rounded down,
  // so 5730 with `:60` gives 95; the parts of the date are texts and ignore a unit.
  return text.replace(FIELD, (field, name: string, unit = '1') => {
    const value = fields.get(name) ?? field;
    return String(typeof value === 'number' ? Math.floor(value / Number(unit)) : value);
  });
}

/** Parameters join those that are there already. */
function appended(stream: Address, text: string): Address | undefined {
  // A leading `?` or `&` is swapped for the one that fits: `?utc=5` on `tv?token=a` gives
  // `tv?token=a&utc=5`. Other text, such as `/5.ts`, is attached unchanged.
  const isQuery = /^[?&]/.test(text);
  const mark = stream.query === undefined ? '?' : '&';
  return Address.parse(`${stream.toString()}${isQuery ? mark + text.slice(1) : text}`);
}

/** The archive lies beside the stream, named after the programme's start and length. */
function flussonicAddress(stream: Address, programme: PastProgramme): Address | undefined {
  // Empty segments are dropped and the last one gives way to the archive: `/tv//index.m3u8`
  // becomes `/tv/archive-….m3u8`.
  const segments = stream.path.split('/').filter(Boolean);
  const name = segments.pop();
  if (name === undefined) return undefined;
  // Keeps the length between one second and one day.
  const length = Math.min(Math.max(seconds(programme.durationMs), 1), SECONDS_PER_DAY);
  const extension = name.endsWith('.ts') ? 'ts' : 'm3u8';
  const archive = `archive-${seconds(programme.start.getTime())}-${length}.${extension}`;
  return stream.withPath(`/${[...segments, archive].join('/')}`);
}

function addressWithTimes(stream: Address, { start, now }: PastProgramme): Address | undefined {
  // Times already in the query would contradict the new ones. The other parameters are kept as raw
  // text, so their order and escapes don't change.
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
