import tv from '@material-symbols/svg-400/rounded/tv.svg';
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';

export const OrvySearchSuggestionKind = enumeration('OrvySearchSuggestionKind', [
  'catalog',
  'live',
]);
export type OrvySearchSuggestionKind = ValueOf<typeof OrvySearchSuggestionKind>;

/** Something that a search found, as a list shows it. */
export interface SearchResultItem {
  readonly id: string;
  readonly title: string;
  readonly subtitle: string;
  readonly kind: OrvySearchSuggestionKind;
  /** What it stands for. */
  readonly payload: LiveChannel;
  readonly imageUrl?: string;
  /** Stands in for a missing picture. */
  readonly icon: string;
}

export function searchResultItemOfChannel(channel: LiveChannel): SearchResultItem {
  const sourceName = channel.sourceName?.trim();
  return {
    id: channel.id,
    title: channel.name,
    subtitle: sourceName ? `${channel.groupName} · ${sourceName}` : channel.groupName,
    kind: 'live',
    payload: channel,
    imageUrl: channel.logoUrl?.toString(),
    icon: tv,
  };
}
