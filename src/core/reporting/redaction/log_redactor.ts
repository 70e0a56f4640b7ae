import { Address } from '../../../platform/address/address.ts';
import { scrubUrl } from './log_address.ts';
import { replaceAddresses } from './replace_addresses.ts';

const AUTHORIZATION =
  /\b((?:proxy-)?authorization\s*[:=]\s*)(?:(?:basic|bearer|digest)\s+)?[^\s,;'"]+/gi;
const BEARER_TOKEN = /\b(bearer)\s+[A-Za-z0-9\-._~+/]+=*/gi;
const CREDENTIAL =
  'username|user|login|password|passwd|pass|pwd|token|access_token|refresh_token|api_?key|secret|auth_token|mac';
const CREDENTIAL_NAME = new RegExp(`^(?:${CREDENTIAL})$`, 'i');
const CREDENTIAL_PAIR = new RegExp(
  String.raw`\b(${CREDENTIAL})("?\s*[:=]\s*"?)(?!\*\*\*|\[Filtered\])[^\s&,;'"]+`,
  'gi',
);

/** For log lines and for details that users see: hosts stay, credentials go. */
export function logRedactor(text: string): string {
  return replaceAddresses(text, redactAddress)
    .replace(AUTHORIZATION, '$1***')
    .replace(BEARER_TOKEN, '$1 ***')
    .replace(CREDENTIAL_PAIR, '$1$2***');
}

/** Whether a text under this name is a secret, whatever it looks like. */
export function isCredentialName(name: string): boolean {
  return CREDENTIAL_NAME.test(name);
}

function redactAddress(text: string): string {
  const address = Address.parse(text);
  return address ? scrubUrl(address) : '***';
}
