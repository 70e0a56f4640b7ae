/** Without a dot or a port it names no server, but an addon that runs inside of another player. */
const INSTALL_LINK = /^\s*stremio:\/\/(?=[^/?#]*[.:])/i;

/** The web address of an addon; the link that installs one is the same, but for its scheme. */
export function addonAddress(text: string): string {
  return text.replace(INSTALL_LINK, 'https://');
}
