/**
 * An address inside of a text. An IPv6 host is the only place where one may hold brackets: without
 * that the rest of the address, and the password in it, would pass as plain text. U+2063 ends what is
 * marked as private.
 */
const ADDRESS_IN_TEXT =
  /(?<![A-Za-z0-9+.-])[A-Za-z][A-Za-z0-9+.-]*:\/\/(?:(?:[^\s'"<>()[\]{}`,/?#\u2063]*@)?\[[\dA-Fa-f:.]+\][^\s'"<>()[\]{}`,\u2063]*|[^\s'"<>()[\]{}`,\u2063]+)/g;

export function replaceAddresses(text: string, replace: (address: string) => string): string {
  return text.replace(ADDRESS_IN_TEXT, replace);
}
