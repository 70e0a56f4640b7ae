const PARTS = /^(?:([^:/?#]*):)?(?:\/\/([^/?#]*))?([^?#]*)(?:\?([^#]*))?(?:#(.*))?$/s;
const SCHEME = /^[a-z][a-z0-9+.-]*$/i;
const AUTHORITY = /^(?:(.*)@)?(\[[0-9a-f:.]+\]|[^:[\]]*)(?::(\d*))?$/is;
const LAST_PORT = 65_535;

/**
 * An address as somebody wrote it. Unlike `URL` it may be relative, and its text is never reworded:
 * ids are made from it, and providers' servers are particular about it.
 */
export class Address {
  private constructor(
    private readonly text: string,
    /** Lower-cased, without ":"; empty for a relative address. */
    readonly scheme: string,
    readonly userInfo: string,
    /** Lower-cased; empty where there is none. */
    readonly host: string,
    readonly port: number | null,
    readonly path: string,
    /** Without "?"; null where there is none. */
    readonly query: string | null,
    /** Without "#"; null where there is none. */
    readonly fragment: string | null,
  ) {}

  /** The address a text stands for, or null where no one could read it as one. */
  static parse(text: string): Address | null {
    const [, scheme, authority = '', path = '', query, fragment] = PARTS.exec(text) ?? [];
    if (scheme !== undefined && !SCHEME.test(scheme)) return null;
    const server = AUTHORITY.exec(authority);
    if (!server) return null;
    const [, userInfo = '', host = '', port = ''] = server;
    if (Number(port) > LAST_PORT) return null;
    return new Address(
      text,
      scheme?.toLowerCase() ?? '',
      userInfo,
      host.toLowerCase(),
      port === '' ? null : Number(port),
      path,
      query ?? null,
      fragment ?? null,
    );
  }

  toString(): string {
    return this.text;
  }
}
