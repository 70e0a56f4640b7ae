import type { PlainData } from '../../src/platform/host/plain_data.ts';

/** May throw `NoChannelHandlerError` for a method it doesn't know, or a `ChannelError`. */
export type NativeMethodHandler = (
  method: string,
  argument: PlainData,
) => PlainData | Promise<PlainData>;

export interface NativeSink {
  send(value: PlainData): void;
  /** The stream goes on after it. */
  fail(error: Error): void;
  end(): void;
}

/** Starts a stream for one listener and answers what stops it. */
export type NativeStreamHandler = (argument: PlainData, sink: NativeSink) => () => void;

/** The channels as the host's native parts use them. The answers of `handle…` take the handler away. */
export interface NativeChannels {
  handleMethods(channel: string, handler: NativeMethodHandler): () => void;
  handleStream(channel: string, handler: NativeStreamHandler): () => void;
  /** Calls the app. A page may go away without an answer, so the caller says how long it waits. */
  callApp(
    channel: string,
    method: string,
    argument: PlainData,
    signal: AbortSignal,
  ): Promise<PlainData>;
}
