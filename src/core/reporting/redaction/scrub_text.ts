import { Address } from '../../../platform/address/address.ts';
import { isKnownHost } from './known_hosts.ts';
import { logRedactor } from './log_redactor.ts';
import { dropPrivateNames } from './private_name.ts';
import { replaceAddresses } from './replace_addresses.ts';
import { redactUrlHost } from './report_address.ts';

const HOST_VALUE = /(\b(?:host(?: lookup)?|address)\s*[:=]\s*'?)([A-Za-z0-9.-]+)/gi;
/** As this runtime's errors name hosts: "getaddrinfo ENOTFOUND tv.example.net". */
const HOST_IN_ERROR = /(\b(?:ENOTFOUND |EAI_AGAIN |DNS:))([A-Za-z0-9.*-]+)/g;
const DOTTED_QUAD = /^(?:\d{1,3}\.){3}\d{1,3}$/;
const IP_ADDRESS = /\b(?:\d{1,3}\.){3}\d{1,3}\b/g;
const SOURCE_ID = /\b(src_|stremio:)[A-Za-z0-9_]+/g;
/** Begins only where a word does: trying each letter of a long token anew would take seconds. */
const EMAIL = /(?<![\w.+-])(?:[\w.+-]+@[\w.-]+\.[A-Za-z]{2,})+/g;
const BEARER_TOKEN = /bearer\s+[A-Za-z0-9\-._~+/]+=*/gi;
const SECRET_PAIR =
  /\b(access[_-]?token|refresh[_-]?token|token|password|passwd|secret|api[_-]?key)\s*[:=]\s*([^\s,;&]+)/gi;

/** Of the film database and of addons, as in "movie/603", "tv:1396" and "tt0133093": it tells what people watch. */
const TITLE_NUMBER = /(?<=\b(?:movie|series|tv)[/:])\d+|\btt\d{5,}/g;

/** They can hold a person's name. A text that is nothing but a route of the app, as "/live/:id", has none. */
const FOLDERS =
  /(?:(?<=[\s'"`([=,>])|^(?!\/[\w:/-]*$))(?:file:\/{2,3})?(?:[A-Za-z]:)?(?:\/|\\+)(?:(?!\s)(?:[^/\\:"'\n]|\b'\b)+(?<!\s)(?:\/|\\+))+/g;

/** For all that leaves the device: neither servers nor people nor secrets can be told from it. */
export function scrubText(text: string): string {
  const nameless = dropPrivateNames(text);
  const redacted = redactPeopleAndTokens(redactSourceIds(redactHostsAndAddresses(nameless)));
  return logRedactor(redacted).replace(FOLDERS, '');
}

/** The same for a text that is one address. */
export function scrubUrlText(text: string): string {
  const trimmed = text.trim();
  const address = Address.parse(trimmed);
  return address ? redactPeopleAndTokens(redactUrlHost(address)) : scrubText(trimmed);
}

function redactHostsAndAddresses(text: string): string {
  return replaceAddresses(text, (found) => {
    const address = Address.parse(found);
    return address ? redactUrlHost(address) : '[source-host]';
  })
    .replace(HOST_VALUE, redactHostValue)
    .replace(HOST_IN_ERROR, redactHostValue)
    .replace(IP_ADDRESS, '[ip]');
}

function redactHostValue(match: string, label: string, host: string): string {
  return isKnownHost(host) || DOTTED_QUAD.test(host) ? match : `${label}[source-host]`;
}

function redactSourceIds(text: string): string {
  return text.replace(SOURCE_ID, '$1***');
}

function redactPeopleAndTokens(text: string): string {
  return text
    .replace(EMAIL, '[redacted-email]')
    .replace(BEARER_TOKEN, 'Bearer [Filtered]')
    .replace(SECRET_PAIR, '$1=[Filtered]')
    .replace(TITLE_NUMBER, '***');
}
