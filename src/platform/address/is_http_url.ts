import { Address } from './address.ts';

/** Whether a text, blanks around it aside, is the whole address of something on the web. */
export function isHttpUrl(text: string): boolean {
  const address = Address.parse(text.trim());
  return address !== undefined && /^https?$/.test(address.scheme) && address.host !== '';
}
