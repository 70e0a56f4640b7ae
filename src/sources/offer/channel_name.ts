import { isSeparatorEntry } from '../../titles/channels/separator_entry.ts';
import { trimChannelDecorations } from '../../titles/channels/trim_channel_decorations.ts';
import type { LiveChannel } from './live_channel.ts';

/** Fewer marks adorn channels, too: "## Harbour News ##". */
const THREE_MARKS = /^\s*(?:[^\p{L}\p{N}\s]\s*){3}/u;

/** A provider's name for a channel, as it is kept: only headings have their ornaments, which tell them. */
export function channelNameOf(
  name: string,
  { epgChannelId, catchupDays }: Pick<LiveChannel, 'epgChannelId' | 'catchupDays'>,
): string {
  // Nobody has a guide or an archive for a heading.
  const isChannel = Boolean(epgChannelId) || catchupDays !== undefined;
  const isHeading = !isChannel && THREE_MARKS.test(name) && isSeparatorEntry(name);
  return isHeading ? name.trim() : trimChannelDecorations(name);
}
