import { HostError } from '../host/errors.ts';
import type { StreamSource } from '../host/wire/wire_streams.ts';

const PIECE_BYTES = 512 * 1024;

/** Reads a stream of the host over HTTP, in big pieces. */
export function fetchedSource(address: string, fetchStream: typeof fetch): StreamSource {
  const closing = new AbortController();
  let reader: Promise<ReadableStreamBYOBReader> | undefined;

  async function open(): Promise<ReadableStreamBYOBReader> {
    const response = await fetchStream(address, {
      credentials: 'include',
      signal: closing.signal,
    });
    if (!response.ok || !response.body) throw new Error(`The host answered ${response.status}`);
    return response.body.getReader({ mode: 'byob' });
  }

  return {
    async read() {
      try {
        reader ??= open();
        const { value } = await (await reader).read(new Uint8Array(PIECE_BYTES));
        if (!value?.length) return undefined;
        // A short piece must not keep the memory of a long one.
        return value.length < PIECE_BYTES / 2 ? value.slice() : value;
      } catch (cause) {
        throw new HostError('HOST_LOST', 'The stream from the host broke off', { cause });
      }
    },
    cancel: () => closing.abort(),
  };
}
