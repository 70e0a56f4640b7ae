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
/** Channels have attributes or no length; parts of a stream have one, if only a rounded "0". */
const CHANNEL = /^#EXTINF:\s*(?:-\d|[\d.]+\s+[\w-]+=)|\b(?:tvg-\w+|group-title)="/;
const NAME_WITHOUT_LENGTH = /^#EXTINF:\s*0\s*,\s*\S/;
/** With a scheme, in one word, or with the ending of a file. Others may be headings: "==== HD ====". */
const ADDRESS = /^[a-z][a-z0-9+.-]*:\/\/|^[\p{L}\p{N}/.?%_][^\s?|]*(?:$|[?|]\S)|\.\w+(?:$|[?#|])/iu;

/** What generators write that have none. */
const NO_LOGO = /^(?:null|undefined|none|n\/?a|-)?$/i;

/** What the reading of one playlist carries from line to line. */
export class M3uParseState {
  /** What the last "#EXTINF" line said, until its address comes. */
  pending?: M3uEntryDraft;
  /** The same with what may be its address, or a heading in front of it: a later line tells. */
  doubtful?: M3uEntryDraft;
  /** The guide that the playlist itself names. */
  guideUrl?: string;
  /** Whether anything yet said that this is a playlist. */
  markerSeen = false;
  /** What is listed: entries, or as it seems so far the parts or qualities of a single stream. */
  content?: 'entries' | 'stream';
  /** What lists a stream so far has named something without length: a channel, if its address is a whole one. */
  mayBeChannel = false;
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
    const { pending } = state;
    const former = line === asUtf8 ? text : trimText(asUtf8);
    if (isWebAddress(text) || ADDRESS.test(text)) {
      state.content ??= 'entries';
      if (state.mayBeChannel) {
        if (SCHEME.test(text)) state.content = 'entries';
        state.mayBeChannel = false;
      }
      const entry = entryAt(text, former, state.base, pending);
      if (!entry) return;
      state.pending = undefined;
      if (state.doubtful) state.doubtful = undefined;
      emit(entry);
    } else if (pending) {
      state.doubtful = entryAt(text, former, state.base, { ...pending });
    }
  } else if (text.startsWith('#EXTINF')) {
    if (state.doubtful) endM3uEntry(state, emit);
    state.markerSeen = true;
    state.content ??= 'entries';
    if (state.content === 'stream') {
      if (CHANNEL.test(text)) state.content = 'entries';
      else state.mayBeChannel = NAME_WITHOUT_LENGTH.test(text);
    }
    state.pending = readExtinfLine(text, line === asUtf8 ? text : trimText(asUtf8));
  } else if (text.startsWith('#EXTM3U')) {
    state.markerSeen = true;
    state.guideUrl ??= guideUrlIn(text);
  } else if (!state.content && STREAM_TAG.test(text)) {
    state.content = 'stream';
  }
}

/** Hands on the last entry if no better address than a doubtful one has come for it. */
export function endM3uEntry(state: M3uParseState, emit: (entry: M3uEntry) => void): void {
  if (state.doubtful) emit(state.doubtful);
  state.doubtful = undefined;
}

function entryAt(
  text: string,
  asUtf8: string,
  base: Address | undefined,
  pending?: M3uEntryDraft,
): M3uEntryDraft | undefined {
  const written = Address.parse(text);
  if (!written) return undefined;
  const url = absolute(written, base);
  const former = text === asUtf8 ? written : Address.parse(asUtf8);
  const address = withoutHeaders(url);
  const entry = pending ?? readBareAddress(address);
  entry.url = url;
  if (url !== former) entry.writtenUrl = former;
  if (entry.logo) entry.logo = logoAt(entry.logo, base);
  entry.kind = m3uEntryKind(entry.title, entry.group, address);
  return entry;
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
  if (!base || isWebAddress(text) || SCHEME.test(text)) return address;
  return resolveReference(base, text) ?? address;
}

function guideUrlIn(header: string): string | undefined {
  const [value = ''] = GUIDES.flatMap((pattern) => pattern.exec(header)?.[1] ?? []);
  return value
    .split(',')
    .map((address) => address.trim())
    .find((address) => WEB_ADDRESS.test(address));
}
