import { Address } from '../../../platform/address/address.ts';
import { looseInt } from '../client/json_fields.ts';

const NOT_IN_A_SEGMENT = /[^\w.~!$&'()*+,;=:@-]+/g;

export interface XtreamAccount {
  readonly baseUrl: string;
  readonly username: string;
  readonly password: string;
}

/** As they stand in the address. */
export interface ChannelAddressParts {
  readonly folders: readonly string[];
  readonly username: string;
  readonly password: string;
  readonly id: number;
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

/** What the address of a channel is made of; none for one that no panel plays. Old ones lack "live". */
export function channelAddressParts({ path }: Address): ChannelAddressParts | undefined {
  const segments = path.split('/').filter(Boolean);
  const [username, password, file] = segments.slice(-3);
  if (username === undefined || password === undefined || file === undefined) return undefined;
  if (segments.length > 3 && segments.at(-4) !== 'live') return undefined;
  const id = looseInt(file.split('.')[0]);
  return id === undefined ? undefined : { folders: segments.slice(0, -4), username, password, id };
}

/** Panels take what may stand in a segment as it is, and some compare it letter by letter. */
function segment(text: string): string {
  return text.replace(NOT_IN_A_SEGMENT, encodeURIComponent);
}
