/*
 * Turns the lines of a playlist, one call at a time, into entries. An "#EXTINF" line is kept in
 * the caller's M3uParseState as pending details; the next address line takes them, settles the
 * kind and hands the entry to emit. The lines must therefore come in their order, and one state
 * must serve one playlist from start to end. The guide address and the marker stay in that state
 * for the caller to read.
 */
import { Address } from '../../platform/address/address.ts';
import { decimalInteger } from './decimal_integer.ts';
import { lastPathSegment } from './last_path_segment.ts';
import { type M3uAttributes, readM3uAttributes } from './m3u_attributes.ts';
import type { M3uEntry, M3uEntryDetails } from './m3u_entry.ts';
import { m3uEntryKind } from './m3u_entry_kind.ts';

const SECONDS_PER_DAY = 86_400;
const CATCHUP_TYPES = new Set(['default', 'append', 'shift', 'flussonic', 'xc']);
const WEB_ADDRESS = /^https?:\/\//;

/** What the reading of one playlist carries from line to line. */
export class M3uParseState {
  /** Of the last "#EXTINF" line, until its address comes. */
  pending?: M3uEntryDetails;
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
  const text = line.trim();
  if (text.startsWith('#EXTINF')) {
    state.markerSeen = true;
    state.pending = readDetails(text);
  } else if (text.startsWith('#EXTM3U')) {
    state.markerSeen = true;
    // The first header that names a guide wins; one that names none leaves this open for a later
    // header.
    state.guideUrl ??= guideUrlOf(readM3uAttributes(text));
  } else if (text !== '' && !text.startsWith('#')) {
    const url = Address.parse(text);
    if (!url) return;
    const details = state.pending ?? { title: titleOfAddress(url) };
    // The details serve one address: a second address without an "#EXTINF" line of its own is
    // titled by its path, not by the entry before.
    state.pending = undefined;
    emit(entryOf(details, url));
  }
}

function entryOf(details: M3uEntryDetails, url: Address): M3uEntry {
  // Spelt out, since spreading takes as long as all the rest of a line.
  return {
    title: details.title,
    url,
    kind: m3uEntryKind(details.title, details.group, url),
    group: details.group,
    logo: details.logo,
    tvgId: details.tvgId,
    tvgName: details.tvgName,
    channelNumber: details.channelNumber,
    catchupType: details.catchupType,
    catchupDays: details.catchupDays,
    catchupSource: details.catchupSource,
  };
}

function readDetails(line: string): M3uEntryDetails {
  const attributes = readM3uAttributes(line);
  const logo = attributes['tvg-logo'];
  return {
    title: titleOfLine(line),
    group: attributes['group-title'],
    logo: logo === undefined ? undefined : Address.parse(logo),
    tvgId: attributes['tvg-id'],
    tvgName: attributes['tvg-name'],
    channelNumber: positive(attributes['tvg-chno']),
    catchupType: catchupTypeOf(attributes),
    catchupDays: catchupDaysOf(attributes),
    catchupSource: attributes['catchup-source'],
  };
}

/** The text behind the first comma that stands outside quotes. */
function titleOfLine(line: string): string {
  // In '#EXTINF:-1 group-title="A, B",News' the first comma stands between quotes, so the search
  // goes on from the closing quote and the title is News. A quote that opens before the comma and
  // never closes makes the title Untitled.
  let comma = line.indexOf(',');
  let quote = line.indexOf('"');
  while (quote !== -1 && quote < comma) {
    const end = line.indexOf('"', quote + 1);
    if (end === -1) return 'Untitled';
    if (comma < end) comma = line.indexOf(',', end);
    quote = line.indexOf('"', end + 1);
  }
  return (comma !== -1 && line.slice(comma + 1).trim()) || 'Untitled';
}

function titleOfAddress(url: Address): string {
  const segment = lastPathSegment(url);
  // decodeURIComponent throws on a stray percent sign, as in "100%.ts"; the segment is then kept
  // as written. An empty segment gives way to the whole address.
  try {
    return decodeURIComponent(segment) || url.toString();
  } catch {
    return segment;
  }
}

function guideUrlOf(attributes: M3uAttributes): string | undefined {
  const addresses = attributes['url-tvg'] ?? attributes['x-tvg-url'] ?? '';
  return addresses
    .split(',')
    .map((address) => address.trim())
    .find((address) => WEB_ADDRESS.test(address));
}

function catchupTypeOf(attributes: M3uAttributes): string | undefined {
  const type = attributes.catchup?.toLowerCase();
  // An unlisted type counts as none, yet a catchup-source alone is enough for 'default'.
  if (type !== undefined && CATCHUP_TYPES.has(type)) return type;
  return attributes['catchup-source'] === undefined ? undefined : 'default';
}

function catchupDaysOf(attributes: M3uAttributes): number | undefined {
  const days =
    positive(attributes['catchup-days']) ??
    positive(attributes.timeshift) ??
    positive(attributes['tvg-rec']);
  if (days !== undefined) return days;
  // Asked only when none of the three day counts is above zero. Seconds are rounded up to whole
  // days: 90000 / 86400 gives 2.
  const seconds = positive(attributes['catchup-time']);
  return seconds && Math.ceil(seconds / SECONDS_PER_DAY);
}

function positive(text: string | undefined): number | undefined {
  const number = decimalInteger(text);
  return number !== undefined && number > 0 ? number : undefined;
}
