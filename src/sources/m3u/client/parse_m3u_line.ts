import { Address } from '../../../platform/address/address.ts';
import type { M3uEntry, M3uEntryDraft } from './m3u_entry.ts';
import { m3uEntryKind } from './m3u_entry_kind.ts';
import { readExtinfLine } from './read_extinf_line.ts';
import { trimText } from './trim_text.ts';

const GUIDES = [/url-tvg="([^"]+)"/, /x-tvg-url="([^"]+)"/];
const WEB_ADDRESS = /^https?:\/\//;

/** What the reading of one playlist carries from line to line. */
export class M3uParseState {
  /** What the last "#EXTINF" line said, until its address comes. */
  pending?: M3uEntryDraft;
  /** The guide that the playlist itself names. */
  guideUrl?: string;
  /** Whether anything yet said that this is a playlist. */
  markerSeen = false;
}

/** Reads the next line of a playlist; a line that says nothing is passed over. */
export function parseM3uLine(
  line: string,
  state: M3uParseState,
  emit: (entry: M3uEntry) => void,
): void {
  const text = trimText(line);
  if (text === '') return;
  if (text[0] !== '#') {
    const url = Address.parse(text);
    if (!url) return;
    const entry = state.pending ?? readBareAddress(url);
    state.pending = undefined;
    entry.url = url;
    entry.kind = m3uEntryKind(entry.title, entry.group, url);
    emit(entry);
  } else if (text.startsWith('#EXTINF')) {
    state.markerSeen = true;
    state.pending = readExtinfLine(text);
  } else if (text.startsWith('#EXTM3U')) {
    state.markerSeen = true;
    state.guideUrl ??= guideUrlIn(text);
  }
}

/** An address that nothing was said of is called like its file. */
function readBareAddress(url: Address): M3uEntryDraft {
  const segment = url.path.slice(url.path.lastIndexOf('/') + 1);
  return { title: decoded(segment) || url.toString(), url, kind: 'live' };
}

function decoded(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    // A "%" that encodes nothing belongs to the name.
    return segment;
  }
}

function guideUrlIn(header: string): string | undefined {
  const [value = ''] = GUIDES.flatMap((pattern) => pattern.exec(header)?.[1] ?? []);
  return value
    .split(',')
    .map((address) => address.trim())
    .find((address) => WEB_ADDRESS.test(address));
}
