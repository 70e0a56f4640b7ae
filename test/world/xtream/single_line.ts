import type { Answer, ReceivedRequest } from '../stand_in_server.ts';

const REFUSAL: Answer = { status: 403, body: 'MAX_CONNECTIONS' };

interface OpenStream {
  readonly path: string;
  readonly ending: AbortController;
  closedAt: number;
}

/** The one stream at a time that an account may have. A new request for it takes its place. */
export class SingleLine {
  /** Streams that were asked for while another one was open. */
  readonly refused: string[] = [];
  /** Many panels go on counting a stream that was closed. */
  lingerMs = 0;
  private open: OpenStream | undefined;

  /** Where the stream lies that is sent now. */
  get playing(): string | undefined {
    return this.open?.closedAt === Infinity ? this.open.path : undefined;
  }

  /** Passes on what lies at the address, unless another stream is open. */
  async answer({ path, headers: { range }, ended }: ReceivedRequest, address: string) {
    const { open } = this;
    const isCounted = open && performance.now() < open.closedAt + this.lingerMs;
    if (isCounted && open.path !== path) {
      if (open.closedAt === Infinity) this.refused.push(path);
      return REFUSAL;
    }
    open?.ending.abort();
    const stream = { path, ending: new AbortController(), closedAt: Infinity };
    this.open = stream;
    ended.addEventListener('abort', () => {
      stream.ending.abort();
      stream.closedAt = performance.now();
    });
    return this.passOn(address, range, stream.ending.signal);
  }

  private async passOn(
    address: string,
    range: string | undefined,
    signal: AbortSignal,
  ): Promise<Answer> {
    const { status, headers, body } = await fetch(address, {
      headers: range === undefined ? {} : { range },
      signal,
    });
    const names = ['content-type', 'content-length', 'content-range', 'accept-ranges'];
    const known = names.flatMap((name) => {
      const value = headers.get(name);
      return value === null ? [] : [[name, value] as const];
    });
    return { status, headers: Object.fromEntries(known), body: body ?? '' };
  }
}
