import type { PlainData } from '../host/plain_data.ts';
import { handleNativeCalls } from './native_calls.ts';
import type { ChannelHost, MethodHandler } from './native_calls.ts';

/**
 * Calls a native part by the name of its channel, and answers its calls. Both fail in three ways:
 * `NoChannelHandlerError` when nobody takes the call, `ChannelError` with the code and message of the
 * other side, or any other error.
 */
export class MethodChannel {
  constructor(
    private readonly host: ChannelHost,
    readonly name: string,
  ) {}

  invoke(method: string, argument: PlainData = null): Promise<PlainData> {
    return this.host.channels.invoke(this.name, method, argument);
  }

  /** Takes the native calls of this channel from now on; the answer ends it. */
  setHandler(handler: MethodHandler): () => void {
    return handleNativeCalls(this.host, this.name, handler);
  }
}
