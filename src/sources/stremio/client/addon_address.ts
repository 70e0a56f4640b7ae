import { typedAddress } from '../../../platform/address/typed_address.ts';

/** Without a dot or a port it names no server, but an addon that runs inside of another player. */
const INSTALL_LINK = /^\s*stremio:\/\/(?=[^/?#]*[.:])/i;
const PARTS = /^([^?#]*?)(?:\/configure)?(?:\/manifest\.json)?\/?(\?[^#]*)?(?:#|$)/;

/** The web address of an addon; the link that installs one is the same, but for its scheme. */
export function addonAddress(text: string): string {
  return INSTALL_LINK.test(text) ? typedAddress(text.replace(INSTALL_LINK, ''), 'https') : text;
}

/**
 * Below which address all lies that an addon has, without the "/" at its end, and what stands behind every path: some
 * addons know by it who asks. People copy the address of its manifest, or of the page on which they set it up.
 */
export function splitAddonAddress(address: string): { baseUrl: string; query: string } {
  const [, baseUrl = '', query = ''] = PARTS.exec(address) ?? [];
  return { baseUrl, query };
}

/** The same for an addon however its address is written. */
export function wholeAddonAddress(addonUrl: string): string {
  const { baseUrl, query } = splitAddonAddress(typedAddress(addonAddress(addonUrl), 'https'));
  // With a query the manifest stays in it: the records of such addons have always been called so.
  return baseUrl + (query && `/manifest.json${query}`);
}
