import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { type LiveChannel, UNGROUPED } from '../../sources/offer/live_channel.ts';
import { trimChannelDecorations } from '../../titles/channels/trim_channel_decorations.ts';
import { cleanChannelName, cleanGroupName } from '../catalog/display_names.ts';
import { repairMojibake } from '../catalog/mojibake.ts';

const HIGHEST_NUMBER = 9999;

/** A group's name as shown, whether it comes from its channels or, bare of ornaments, from the catalogue. */
export function liveGroupLabel({ channels }: OrvyL10n, groupName: string): string {
  const name = cleanGroupName(trimChannelDecorations(groupName));
  return name === UNGROUPED ? channels.ungrouped : name;
}

/** Where a channel comes from. */
export function liveChannelSubtitle(texts: OrvyL10n, channel: LiveChannel): string {
  const sourceName = cleanDisplayText(channel.sourceName ?? '');
  const group = liveGroupLabel(texts, channel.groupName);
  return sourceName ? `${group} • ${sourceName}` : group;
}

/** The number by which people tune a channel; others, which sources use for sorting, are none. */
export function shownChannelNumber({ channelNumber = 0 }: LiveChannel): number | undefined {
  return channelNumber >= 1 && channelNumber <= HIGHEST_NUMBER ? channelNumber : undefined;
}

export function liveChannelNumberedName(channel: LiveChannel): string {
  const number = shownChannelNumber(channel);
  const name = cleanChannelName(channel.name);
  return number === undefined ? name : `${number} · ${name}`;
}

/** The text of a programme as shown. */
export function cleanDisplayText(text: string): string {
  return repairMojibake(text).trim();
}
