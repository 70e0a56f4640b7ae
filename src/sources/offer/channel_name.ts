import { isSeparatorEntry } from '../../titles/channels/separator_entry.ts';
import { trimChannelDecorations } from '../../titles/channels/trim_channel_decorations.ts';
import type { LiveChannel } from './live_channel.ts';

type NamedChannel = Pick<LiveChannel, 'name' | 'epgChannelId' | 'catchupDays'>;

/** Fewer marks adorn channels, too: "## Harbour News ##". */
const THREE_MARKS = /^\s*(?:[^\p{L}\p{N}\s]\s*){3}/u;

/** A provider's name for a channel, as it is kept: only headings have their ornaments, which tell them. */
export function channelNameOf(channel: NamedChannel): string {
  const { name } = channel;
  return THREE_MARKS.test(name) && isHeading(channel) ? name.trim() : trimChannelDecorations(name);
}

/** Whether an entry only divides its list. Nobody has a guide or an archive for a heading. */
export function isHeading({ name, epgChannelId, catchupDays }: NamedChannel): boolean {
  return !epgChannelId && catchupDays === undefined && isSeparatorEntry(name);
}
