import { NoChannelHandlerError } from '../../src/platform/host/errors.ts';

/** One handler a channel; a newer one takes the place of the older. */
export class Handlers<Handler> {
  private readonly handlers = new Map<string, Handler>();

  set(channel: string, handler: Handler): () => void {
    this.handlers.set(channel, handler);
    return () => {
      if (this.handlers.get(channel) === handler) this.handlers.delete(channel);
    };
  }

  find(channel: string): Handler {
    const handler = this.handlers.get(channel);
    if (!handler) throw new NoChannelHandlerError(`Nobody listens on the channel ${channel}`);
    return handler;
  }
}
