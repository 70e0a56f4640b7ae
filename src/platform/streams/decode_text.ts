interface NodeBuffers {
  isAscii(bytes: Uint8Array): boolean;
  readonly Buffer: {
    from(memory: ArrayBufferLike, start: number, length: number): { latin1Slice(): string };
  };
}

interface NodeGlobals {
  readonly process?: { getBuiltinModule?(name: string): NodeBuffers };
}

/** There in jobs and tests, where the decoder takes half as long as it takes to parse its text. */
const nodeBuffers = (globalThis as NodeGlobals).process?.getBuiltinModule?.('node:buffer');

const decoder = new TextDecoder();

/** Decodes UTF-8, where all of it is ASCII much faster. */
export function decodeText(bytes: Uint8Array): string {
  if (!nodeBuffers?.isAscii(bytes)) return decoder.decode(bytes);
  return nodeBuffers.Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length).latin1Slice();
}
