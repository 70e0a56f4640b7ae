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
  subscribe(channel: string, argument: PlainData): Promise<number>;
  unsubscribe(subscription: number): Promise<void>;
}

/** What a handler of the app made of a native call. */
export type ChannelOutcome =
  | { readonly kind: 'result'; readonly value: PlainData }
  | { readonly kind: 'noHandler' }
  | { readonly kind: 'error'; readonly error: unknown };

/** A native part calls the app. */
export interface ChannelCall {
  readonly callId: number;
  readonly channel: string;
  readonly method: string;
  readonly argument: PlainData;
}

export type ChannelMessage =
  | { readonly subscription: number; readonly kind: 'value'; readonly value: PlainData }
  | { readonly subscription: number; readonly kind: 'error'; readonly error: unknown }
  | { readonly subscription: number; readonly kind: 'end' };
