import { Address } from '../../platform/address/address.ts';
import type { PastProgramme } from '../adapters/source_adapter.ts';
import { looseInt } from './json_fields.ts';

const MS_PER_MINUTE = 60_000;
const MS_PER_DAY = 86_400_000;
const LONGEST_MINUTES = 1440;

const NOT_IN_A_SEGMENT = /[^\w.~!$&'()*+,;=:@-]+/g;
const SERVER_AND_PATH = /^((?:[^:/?#]+:)?(?:\/\/[^/?#]*)?)[^?#]*/;

export interface XtreamAccount {
  readonly baseUrl: string;
  readonly username: string;
  readonly password: string;
}

/** Where the panel plays a stream: a live channel, a film, or an episode ("series"). */
export function streamAddress(
  { baseUrl, username, password }: XtreamAccount,
  kind: 'live' | 'movie' | 'series',
  id: number,
  extension: string,
): Address {
  const segments = [kind, segment(username), segment(password), `${id}.${extension}`];
  return Address.parse([baseUrl, ...segments].join('/')) ?? Address.empty;
}

/** Where the panel plays a past programme of a live channel; none when it can't. */
export function timeshiftAddress(
  stream: Address,
  catchupDays: number | undefined,
  { start, durationMs, now }: PastProgramme,
): Address | undefined {
  const age = now.getTime() - start.getTime();
  if (catchupDays !== undefined && (age < 0 || age > catchupDays * MS_PER_DAY)) return undefined;

  const segments = stream.path.split('/').filter(Boolean);
  const [username, password, file] = segments.slice(-3);
  if (username === undefined || password === undefined || file === undefined) return undefined;
  if (segments.length > 3 && segments.at(-4) !== 'live') return undefined;
  const id = looseInt(file.split('.')[0]);
  if (id === undefined) return undefined;

  const minutes = Math.min(Math.max(Math.trunc(durationMs / MS_PER_MINUTE), 1), LONGEST_MINUTES);
  const path = [
    ...segments.slice(0, -4),
    'timeshift',
    username,
    password,
    minutes,
    timeText(start),
  ];
  const newPath = `/${path.join('/')}/${id}.ts`;
  return Address.parse(
    String(stream).replace(SERVER_AND_PATH, (_, server: string) => server + newPath),
  );
}

/** Panels take what may stand in a segment as it is, and some compare it letter by letter. */
function segment(text: string): string {
  return text.replace(NOT_IN_A_SEGMENT, encodeURIComponent);
}

/** Like "2026-03-05:07-04", in UTC. */
function timeText(time: Date): string {
  const [month, day, hour, minute] = [
    time.getUTCMonth() + 1,
    time.getUTCDate(),
    time.getUTCHours(),
    time.getUTCMinutes(),
  ].map((part) => String(part).padStart(2, '0'));
  return `${time.getUTCFullYear()}-${month}-${day}:${hour}-${minute}`;
}
