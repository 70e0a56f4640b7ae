import { HostError } from '../errors.ts';

/** Where the bytes of a stream come from; none at its end. */
export interface StreamSource {
  read(): Promise<Uint8Array | undefined>;
  /** Ending twice, or after the last byte, is harmless. */
  cancel(): void;
}

/** Streams that the other side reads piece by piece. */
export class OutgoingStreams {
  private readonly readers = new Map<number, ReadableStreamDefaultReader<Uint8Array>>();
  private nextStream = 1;

  add(stream: ReadableStream<Uint8Array>): number {
    const id = this.nextStream++;
    this.readers.set(id, stream.getReader());
    return id;
  }

  has(id: number): boolean {
    return this.readers.has(id);
  }

  /** A stream that failed fails here again, until it is cancelled. */
  async read(id: number): Promise<Uint8Array | undefined> {
    for (;;) {
      const piece = await this.readers.get(id)?.read();
      // A reader that is cancelled says that it is done.
      if (!piece || !this.readers.has(id)) {
        throw new HostError('HOST_LOST', 'The stream was broken off');
      }
      if (piece.done) {
        this.readers.delete(id);
        return undefined;
      }
      if (piece.value.length > 0) return piece.value;
    }
  }

  cancel(id: number): void {
    const reader = this.readers.get(id);
    this.readers.delete(id);
    // Nobody waits for a cancelled stream, so its failure concerns nobody.
    reader?.cancel().catch(() => undefined);
  }

  cancelAll(): void {
    for (const id of this.readers.keys()) this.cancel(id);
  }
}

/** Asks its source only when somebody reads. The signal of the call goes on closing its stream. */
export function remoteStream(
  source: StreamSource,
  signal?: AbortSignal,
): ReadableStream<Uint8Array> {
  let abort = (): void => source.cancel();
  const end = (): void => {
    signal?.removeEventListener('abort', abort);
    source.cancel();
  };
  return new ReadableStream({
    type: 'bytes',
    start(controller) {
      abort = () => {
        controller.error(signal?.reason);
        end();
      };
      if (signal?.aborted) abort();
      else signal?.addEventListener('abort', abort);
    },
    async pull(controller) {
      try {
        const piece = await source.read();
        if (signal?.aborted) return;
        if (piece) {
          controller.enqueue(piece as Uint8Array<ArrayBuffer>);
          return;
        }
        controller.close();
        controller.byobRequest?.respond(0);
      } catch (error) {
        end();
        throw error;
      }
      end();
    },
    cancel: end,
  });
}
