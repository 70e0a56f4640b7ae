import { Address } from '../../../platform/address/address.ts';
import { decodeSegment } from '../../../platform/address/decode_segment.ts';
import { withoutHeaders } from '../../offer/stream_request.ts';
import type { M3uEntry, M3uEntryDraft } from './m3u_entry.ts';
import { m3uEntryKind } from './m3u_entry_kind.ts';
import { readExtinfLine } from './read_extinf_line.ts';
import { resolveReference } from './resolve_reference.ts';
import { trimText } from './trim_text.ts';

const GUIDES = [/url-tvg="([^"]+)"/, /x-tvg-url="([^"]+)"/];
const WEB_ADDRESS = /^https?:\/\//;
const SCHEME = /^[a-z][a-z0-9+.-]*:/i;
const STREAM_TAG = /^#EXT-X-(?:TARGETDURATION|STREAM-INF)/;
/** Parts of a stream have a length and nothing else; channels have attributes, or no length: "0" or "-1". */
const CHANNEL = /^#EXTINF:\s*(?:-\d|0(?![\d.])|[\d.]+\s+[\w-]+=)|\b(?:tvg-\w+|group-title)="/;
/** With a scheme, in one word, or with the ending of a file. Others are headings: "==== HD ====". */
const ADDRESS = /^[a-z][a-z0-9+.-]*:\/\/|^[\p{L}\p{N}/.?%_][^\s?|]*(?:$|[?|]\S)|\.\w+(?:$|[?#|])/iu;

/** What generators write that have none. */
const NO_LOGO = /^(?:null|undefined|none|n\/?a|-)?$/i;

/** What the reading of one playlist carries from line to line. */
export class M3uParseState {
  /** What the last "#EXTINF" line said, until its address comes. */
  pending?: M3uEntryDraft;
  /** The guide that the playlist itself names. */
  guideUrl?: string;
  /** Whether anything yet said that this is a playlist. */
  markerSeen = false;
  /** What is listed: entries, or as it seems so far the parts or qualities of a single stream. */
  content?: 'entries' | 'stream';
  /** What relative addresses are relative to. */
  base?: Address;
}

/** Reads the next line of a playlist; a line that says nothing is passed over. */
export function parseM3uLine(
  line: string,
  state: M3uParseState,
  emit: (entry: M3uEntry) => void,
  asUtf8 = line,
): void {
  const text = trimText(line);
  if (text === '') return;
  if (text[0] !== '#') {
    const isPlain = isWebAddress(text);
    if (!isPlain && !ADDRESS.test(text)) return;
    state.content ??= 'entries';
    const written = Address.parse(text);
    if (!written) return;
    const url = isPlain ? written : absolute(written, state.base);
    const former = line === asUtf8 ? written : Address.parse(trimText(asUtf8));
    const address = withoutHeaders(url);
    const entry = state.pending ?? readBareAddress(address);
    state.pending = undefined;
    entry.url = url;
    if (url !== former) entry.writtenUrl = former;
    if (entry.logo) entry.logo = logoAt(entry.logo, state.base);
    entry.kind = m3uEntryKind(entry.title, entry.group, address);
    emit(entry);
  } else if (text.startsWith('#EXTINF')) {
    state.markerSeen = true;
    if (state.content !== 'stream' || CHANNEL.test(text)) state.content = 'entries';
    state.pending = readExtinfLine(text, line === asUtf8 ? text : trimText(asUtf8));
  } else if (text.startsWith('#EXTM3U')) {
    state.markerSeen = true;
    state.guideUrl ??= guideUrlIn(text);
  } else if (!state.content && STREAM_TAG.test(text)) {
    state.content = 'stream';
  }
}

/** An address that nothing was said of is called like its file. */
export function readBareAddress(url: Address): M3uEntryDraft {
  const segment = url.path.slice(url.path.lastIndexOf('/') + 1);
  return { title: decodeSegment(segment) || url.toString(), url, kind: 'live' };
}

/** Nearly all are, and a list may have millions: an expression would take longer. */
function isWebAddress(text: string): boolean {
  return text.startsWith('http://') || text.startsWith('https://');
}

function logoAt(logo: Address, base: Address | undefined): Address | undefined {
  const text = logo.toString();
  if (isWebAddress(text)) return logo;
  return NO_LOGO.test(text) ? undefined : absolute(logo, base);
}

function absolute(address: Address, base: Address | undefined): Address {
  const text = address.toString();
  if (!base || SCHEME.test(text)) return address;
  return resolveReference(base, text) ?? address;
}

function guideUrlIn(header: string): string | undefined {
  const [value = ''] = GUIDES.flatMap((pattern) => pattern.exec(header)?.[1] ?? []);
  return value
    .split(',')
    .map((address) => address.trim())
    .find((address) => WEB_ADDRESS.test(address));
}
