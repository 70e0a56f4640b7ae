import { Address } from '../../platform/address/address.ts';
import { decodeSegment } from '../../platform/address/decode_segment.ts';

const HEADERS = /\|(?=[\w-]+=)/;
const HEADER = /^([\w-]+)=(.+)$/;
const USER_AGENT = 'User-Agent';

/** What a player asks a server for. */
export interface StreamRequest {
  readonly url: Address;
  readonly headers: Readonly<Record<string, string>>;
}

/** Playlists write the headers of a stream behind its address: "…/a.m3u8|User-Agent=Evening&Referer=…". */
export function streamRequestOf(written: Address, userAgent: string): StreamRequest {
  const url = withoutHeaders(written);
  const headers: Record<string, string> = { [USER_AGENT]: userAgent };
  const fields = written.toString().slice(url.toString().length);
  for (const field of fields.split(/[|&]/)) {
    const [, name = '', value = ''] = HEADER.exec(field) ?? [];
    const text = decodeSegment(value).trim();
    // A line break would begin a header that nobody wrote.
    if (text === '' || /\p{Cc}/u.test(text)) continue;
    headers[name.toLowerCase() === USER_AGENT.toLowerCase() ? USER_AGENT : name] = text;
  }
  return { url, headers };
}

/** The address alone, as its server knows it. */
export function withoutHeaders(written: Address): Address {
  const text = written.toString();
  const end = text.includes('|') ? text.search(HEADERS) : -1;
  return end < 0 ? written : (Address.parse(text.slice(0, end)) ?? written);
}
