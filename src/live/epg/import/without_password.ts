const PASSWORD_PARAMETER = /([?&]password=)[^&#]*/gi;
const PASSWORD_BEFORE_HOST = /^([^:/?#]*:\/\/[^:/?#@]*):[^/?#]*@/;

/** An address as it may be kept: where it came from, but not how to get in. */
export function withoutPassword(address: string): string {
  return address.replace(PASSWORD_BEFORE_HOST, '$1@').replace(PASSWORD_PARAMETER, '$1');
}
