import { Address } from '../../../platform/address/address.ts';
import { decodeEntities, HTML_ENTITIES } from '../../../platform/markup/decode_entities.ts';
import { decimalInteger } from '../../adapters/decimal_integer.ts';
import { attributeNameBefore, ExtinfAttributes } from './extinf_attributes.ts';
import type { M3uEntryDraft } from './m3u_entry.ts';
import { trimText } from './trim_text.ts';

const EQUALS_SIGN = 61;
const SECONDS_PER_DAY = 86_400;
/** What a title never begins with. */
const ATTRIBUTE = /^[\w-]+="/;
const CATCHUP_TYPES = new Set(['default', 'append', 'shift', 'flussonic', 'xc']);

/** What an "#EXTINF" line says of the address that follows it. Earlier versions read all lines as UTF-8. */
export function readExtinfLine(line: string, asUtf8 = line): M3uEntryDraft {
  const entry = readAsWritten(line);
  // Most lines hold nothing that could be read in two ways.
  if (line === asUtf8 && !line.includes('&')) return entry;
  const { group } = line === asUtf8 ? entry : readAsWritten(asUtf8);
  entry.title = plainText(entry.title);
  entry.group = entry.group && plainText(entry.group);
  entry.tvgName = entry.tvgName && plainText(entry.tvgName);
  if (entry.group !== group) entry.groupKey = group;
  return entry;
}

/** Many playlists hold names that were written for a web page. */
function plainText(text: string): string {
  return decodeEntities(text, HTML_ENTITIES);
}

function readAsWritten(line: string): M3uEntryDraft {
  const attributes = new ExtinfAttributes();
  const title = takeApart(line, attributes);
  const { logo } = attributes;
  return {
    title: title || attributes.tvgName || 'Untitled',
    url: Address.empty,
    kind: 'live',
    group: attributes.group,
    logo: logo === undefined ? undefined : Address.parse(logo),
    tvgId: attributes.tvgId,
    tvgName: attributes.tvgName,
    channelNumber: positive(attributes.number),
    catchupType: catchupTypeOf(attributes),
    catchupDays: catchupDaysOf(attributes),
    catchupSource: attributes.catchupSource,
  };
}

/**
 * Goes once from quote to quote: what stands between two of them may be a value, and the title begins
 * behind the first comma outside. A missing quote costs no more than its own attribute.
 */
function takeApart(line: string, attributes: ExtinfAttributes): string {
  let comma = line.indexOf(',');
  let quote = line.indexOf('"');
  for (let isInside = true; quote !== -1; isInside = !isInside) {
    const next = line.indexOf('"', quote + 1);
    if (line.charCodeAt(quote - 1) === EQUALS_SIGN && next > quote + 1) {
      const name = attributeNameBefore(line, quote - 1);
      if (name) attributes.add(name, trimText(line.slice(quote + 1, next)));
    }
    if (isInside && comma > quote && (comma < next || next === -1)) {
      comma = next === -1 ? -1 : line.indexOf(',', next);
    }
    quote = next;
  }
  const title = comma === -1 ? '' : trimText(line.slice(comma + 1));
  return title === '' || ATTRIBUTE.test(title) ? titleAtEnd(line) : title;
}

/** The title of a line whose quotes or commas stand where they shouldn't. */
function titleAtEnd(line: string): string {
  const title = trimText(line.slice(line.lastIndexOf(',') + 1));
  // That comma was one of a value.
  const isInValue = title.split('"').length % 2 === 0;
  return isInValue || title.startsWith('#EXTINF') || ATTRIBUTE.test(title) ? '' : title;
}

function catchupTypeOf({ catchup, catchupSource }: ExtinfAttributes): string | undefined {
  const type = catchup?.toLowerCase();
  if (type !== undefined && CATCHUP_TYPES.has(type)) return type;
  return catchupSource === undefined ? undefined : 'default';
}

function catchupDaysOf(attributes: ExtinfAttributes): number | undefined {
  const days =
    positive(attributes.catchupDays) ??
    positive(attributes.timeshift) ??
    positive(attributes.recordedDays);
  if (days !== undefined) return days;
  const seconds = positive(attributes.catchupSeconds);
  return seconds && Math.ceil(seconds / SECONDS_PER_DAY);
}

function positive(text: string | undefined): number | undefined {
  const number = decimalInteger(text);
  return number !== undefined && number > 0 ? number : undefined;
}
