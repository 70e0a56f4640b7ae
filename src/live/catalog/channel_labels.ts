import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { type LiveChannel, type LiveGroup, UNGROUPED } from '../../sources/offer/live_channel.ts';
import { trimChannelDecorations } from '../../titles/channels/trim_channel_decorations.ts';
import { cleanGroupName, disambiguateGroupNames } from './display_names.ts';
import { repairMojibake } from './mojibake.ts';

const HIGHEST_NUMBER = 9999;

/** The name of a channel's group as shown. */
export function liveGroupLabel(texts: OrvyL10n, groupName: string): string {
  return groupLabel(texts, cleanGroupName(trimChannelDecorations(groupName)));
}

export interface ShownGroup<Group> {
  readonly group: Group;
  readonly name: string;
}

/** The groups of a list with their names as shown: what alone tells two of them apart stays. */
export function shownGroups<Group extends LiveGroup>(
  texts: OrvyL10n,
  groups: readonly Group[],
): readonly ShownGroup<Group>[] {
  const names = disambiguateGroupNames(groups.map(({ name }) => name));
  return groups.map((group, index) => ({ group, name: groupLabel(texts, names[index] ?? '') }));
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

/** The text of a programme as shown. */
export function cleanDisplayText(text: string): string {
  return repairMojibake(text).trim();
}

function groupLabel({ channels }: OrvyL10n, name: string): string {
  return name === UNGROUPED ? channels.ungrouped : name;
}
