const SCHEME = '(?:[a-zA-Z][a-zA-Z0-9+.-]*:|(?![^:/?#]*:))';
const HOST = String.raw`(?:\[[0-9a-fA-F:.]+\]|[^:[\]/?#@]*)`;
/** Up to 65535. */
const PORT = String.raw`0*(?:\d{0,4}|[1-5]\d{4}|6[0-4]\d{3}|65[0-4]\d\d|655[0-2]\d|6553[0-5])`;
const SERVER = String.raw`\/\/(?:${HOST}|[^/?#]*@${HOST})(?::${PORT})?(?=[/?#]|$)`;
const ADDRESS = new RegExp(`^${SCHEME}(?:${SERVER}|(?!//))`);
const PLAIN = 'http://';
/** The path is asked for far more often than all other parts. */
const SERVER_AND_PATH = /^((?:[^:/?#]*:)?(?:\/\/[^/?#]*)?)([^?#]*)/;
const PARTS =
  /^(?:([^:/?#]*):)?(?:\/\/(?:([^/?#]*)@)?(\[[^/?#]*\]|[^:/?#]*)(?::(\d*))?)?([^?#]*)(?:\?([^#]*))?(?:#(.*))?$/s;

/**
 * An address as somebody wrote it, maybe relative. Unlike with `URL` its text is never reworded: ids are
 * made from it. It holds nothing else, since playlists have millions of them.
 */
export class Address {
  static readonly empty = new Address('');

  private constructor(private readonly text: string) {}

  /** The address a text stands for, or none when it can't be read as one. */
  static parse(text: string): Address | undefined {
    return ADDRESS.test(text) ? new Address(text) : undefined;
  }

  /** Lower-cased, without ":"; empty for a relative address. */
  get scheme(): string {
    return this.part(1)?.toLowerCase() ?? '';
  }

  get userInfo(): string {
    return this.part(2) ?? '';
  }

  /** Lower-cased; empty where there is none. */
  get host(): string {
    return this.part(3)?.toLowerCase() ?? '';
  }

  get port(): number | undefined {
    const port = this.part(4);
    return port ? Number(port) : undefined;
  }

  get path(): string {
    const { text } = this;
    // Most are that plain, and playlists have millions of them.
    if (text.startsWith(PLAIN) && !text.includes('?') && !text.includes('#')) {
      const start = text.indexOf('/', PLAIN.length);
      return start < 0 ? '' : text.slice(start);
    }
    return SERVER_AND_PATH.exec(text)?.[2] ?? '';
  }

  /** Without "?", where there is one. */
  get query(): string | undefined {
    return this.part(6);
  }

  /** Without "#", where there is one. */
  get fragment(): string | undefined {
    return this.part(7);
  }

  /** The same with another path, all else in its own wording. */
  withPath(path: string): Address | undefined {
    return Address.parse(this.text.replace(SERVER_AND_PATH, (_, server: string) => server + path));
  }

  toString(): string {
    return this.text;
  }

  private part(number: number): string | undefined {
    return PARTS.exec(this.text)?.[number];
  }
}
