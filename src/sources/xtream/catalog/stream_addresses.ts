import { Address } from '../../../platform/address/address.ts';

const NOT_IN_A_SEGMENT = /[^\w.~!$&'()*+,;=:@-]+/g;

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

/** Panels take what may stand in a segment as it is, and some compare it letter by letter. */
function segment(text: string): string {
  return text.replace(NOT_IN_A_SEGMENT, encodeURIComponent);
}
