import type { LiveChannel } from '../../sources/offer/live_channel.ts';

/** A channel that was picked from a list. */
export interface LiveChannelSelection {
  readonly channel: LiveChannel;
  /** The list's channels, when it is the viewer's own: channel up and down stay inside it. */
  readonly channelIds?: readonly string[];
}

export function idsOf(channels: readonly LiveChannel[]): readonly string[] {
  return channels.map(({ id }) => id);
}
