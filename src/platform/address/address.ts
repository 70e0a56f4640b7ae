const PARTS = /^(?:([^:/?#]*):)?(?:\/\/([^/?#]*))?([^?#]*)(?:\?([^#]*))?(?:#(.*))?$/s;
const SCHEME = /^[a-z][a-z0-9+.-]*$/i;
const AUTHORITY = /^(?:(.*)@)?(\[[0-9a-f:.]+\]|[^:[\]]*)(?::(\d*))?$/is;
const LAST_PORT = 65_535;

/**
 * An address as somebody wrote it. Unlike `URL` it may be relative, and its text is never reworded:
 * ids are made from it, and providers' servers are particular about it.
 */
export class Address {
  static readonly empty = new Address('', '', '', '', undefined, '', undefined, undefined);

  private constructor(
    private readonly text: string,
    /** Lower-cased, without ":"; empty for a relative address. */
    readonly scheme: string,
    readonly userInfo: string,
    /** Lower-cased; empty where there is none. */
    readonly host: string,
    readonly port: number | undefined,
    readonly path: string,
    /** Without "?", where there is one. */
    readonly query: string | undefined,
    /** Without "#", where there is one. */
    readonly fragment: string | undefined,
  ) {}

  /** The address a text stands for, or none when it can't be read as one. */
  static parse(text: string): Address | undefined {
    const [, scheme, authority = '', path = '', query, fragment] = PARTS.exec(text) ?? [];
    if (scheme !== undefined && !SCHEME.test(scheme)) return undefined;
    const server = AUTHORITY.exec(authority);
    if (!server) return undefined;
    const [, userInfo = '', host = '', port = ''] = server;
    if (Number(port) > LAST_PORT) return undefined;
    return new Address(
      text,
      scheme?.toLowerCase() ?? '',
      userInfo,
      host.toLowerCase(),
      port === '' ? undefined : Number(port),
      path,
      query,
      fragment,
    );
  }

  toString(): string {
    return this.text;
  }
}
