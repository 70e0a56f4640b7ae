/*
 * Reads one "#EXTINF" line into a draft entry in a single walk over its quotes. Each stretch
 * between two neighbouring quotes is tried as an attribute value, while the same walk moves the
 * comma that starts the title out of quoted text. Group, logo, id and name go straight into the
 * draft; the other attributes are gathered in a map that exists only if one occurs, and are worked
 * out after the walk.
 */
import { Address } from '../../platform/address/address.ts';
import { decimalInteger } from './decimal_integer.ts';
import { attributeNameBefore, type ExtinfAttributeName } from './extinf_attributes.ts';
import type { M3uEntryDraft } from './m3u_entry.ts';
import { trimText } from './trim_text.ts';

const EQUALS_SIGN = 61;
const SECONDS_PER_DAY = 86_400;
const CATCHUP_TYPES = new Set(['default', 'append', 'shift', 'flussonic', 'xc']);

type Attributes = Partial<Record<ExtinfAttributeName, string>>;

/**
 * What an "#EXTINF" line says of the address that follows it. It is read once, from quote to quote:
 * between two of them may stand a value, and the title begins behind the first comma outside.
 */
export function readExtinfLine(line: string): M3uEntryDraft {
  const entry = emptyDraft();
  let rare: Attributes | undefined;
  let comma = line.indexOf(',');
  let quote = line.indexOf('"');
  for (let isInside = true; quote !== -1; isInside = !isInside) {
    const next = line.indexOf('"', quote + 1);
    // Asks for an equals sign before the quote, not for isInside, so a stray quote earlier in the
    // line doesn't hide the attributes after it. A value of no length is skipped.
    if (line.charCodeAt(quote - 1) === EQUALS_SIGN && next > quote + 1) {
      const name = attributeNameBefore(line, quote - 1);
      const value = name && trimText(line.slice(quote + 1, next));
      if (name && value !== undefined && !setDetail(entry, name, value)) {
        rare ??= {};
        rare[name] ??= value;
      }
    }
    // In 'tvg-name="One, Two",Three' the comma behind One lies inside, so the search restarts at
    // the closing quote and the title is Three. Without a closing quote no comma counts, and the
    // title stays Untitled.
    if (isInside && comma > quote && (comma < next || next === -1)) {
      comma = next === -1 ? -1 : line.indexOf(',', next);
    }
    quote = next;
  }
  if (comma !== -1) entry.title = trimText(line.slice(comma + 1)) || entry.title;
  if (rare) setRareDetails(entry, rare);
  return entry;
}

function emptyDraft(): M3uEntryDraft {
  // The line itself tells neither url nor kind, so both leave here with these values.
  return {
    title: 'Untitled',
    url: Address.empty,
    kind: 'live',
    group: undefined,
    logo: undefined,
    tvgId: undefined,
    tvgName: undefined,
    channelNumber: undefined,
    catchupType: undefined,
    catchupDays: undefined,
    catchupSource: undefined,
  };
}

/** Of equal names the first counts. False for an attribute that most lines lack. */
function setDetail(entry: M3uEntryDraft, name: ExtinfAttributeName, value: string): boolean {
  if (name === 'group-title') entry.group ??= value;
  else if (name === 'tvg-logo') entry.logo ??= Address.parse(value);
  else if (name === 'tvg-id') entry.tvgId ??= value;
  else if (name === 'tvg-name') entry.tvgName ??= value;
  else return false;
  return true;
}

function setRareDetails(entry: M3uEntryDraft, attributes: Attributes): void {
  entry.channelNumber = positive(attributes['tvg-chno']);
  entry.catchupType = catchupTypeOf(attributes);
  entry.catchupDays = catchupDaysOf(attributes);
  entry.catchupSource = attributes['catchup-source'];
}

function catchupTypeOf(attributes: Attributes): string | undefined {
  const type = attributes.catchup?.toLowerCase();
  if (type !== undefined && CATCHUP_TYPES.has(type)) return type;
  return attributes['catchup-source'] === undefined ? undefined : 'default';
}

function catchupDaysOf(attributes: Attributes): number | undefined {
  const days =
    positive(attributes['catchup-days']) ??
    positive(attributes.timeshift) ??
    positive(attributes['tvg-rec']);
  if (days !== undefined) return days;
  // Reached only without a day count above zero; one second over a day, 86401, already makes 2.
  const seconds = positive(attributes['catchup-time']);
  return seconds && Math.ceil(seconds / SECONDS_PER_DAY);
}

function positive(text: string | undefined): number | undefined {
  const number = decimalInteger(text);
  return number !== undefined && number > 0 ? number : undefined;
}
