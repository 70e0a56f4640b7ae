import type { PlainData } from './plain_data.ts';

/**
 * Named lines to native parts of the platform. The app uses `MethodChannel` and `EventChannel`
 * (platform/channels); these calls carry them.
 */
export interface HostChannels {
  /** Calls the native handler; fails with `NoChannelHandlerError`, a `ChannelError` or anything else. */
  invoke(channel: string, method: string, argument: PlainData): Promise<PlainData>;
  /** Answers a "channelCall" event. */
  answer(callId: number, outcome: ChannelOutcome): Promise<void>;
  /** Hears a native stream until it ends or the signal is aborted. */
  listen(
    channel: string,
    argument: PlainData,
    onEvent: (event: ChannelEvent) => void,
    signal: AbortSignal,
  ): Promise<void>;
}

/** A native part calls the app. */
export interface ChannelCall {
  readonly callId: number;
  readonly channel: string;
  readonly method: string;
  readonly argument: PlainData;
}

/** What the app made of such a call; `NoChannelHandlerError` says that nobody took it. */
export type ChannelOutcome =
  | { readonly kind: 'result'; readonly value: PlainData }
  | { readonly kind: 'error'; readonly error: unknown };

/** A stream goes on after an error. */
export type ChannelEvent =
  | { readonly kind: 'value'; readonly value: PlainData }
  | { readonly kind: 'error'; readonly error: unknown };
