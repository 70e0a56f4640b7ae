/*
 * Turns titles and channels into one common shape, so that a list can show both without knowing
 * where they came from. The kind tells which payload an item carries: checking it lets TypeScript
 * narrow the payload to a title or a channel when the item is chosen. Texts are resolved here,
 * which is why both conversions need them.
 */
import movie from '@material-symbols/svg-400/rounded/movie.svg';
import tv from '@material-symbols/svg-400/rounded/tv.svg';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { liveGroupLabel } from '../../live/catalog/channel_labels.ts';
import { disambiguateChannelNames } from '../../live/catalog/display_names.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { searchResultSubtitle } from '../titles/search_result_subtitle.ts';

export const OrvySearchSuggestionKind = enumeration('OrvySearchSuggestionKind', [
  'catalog',
  'live',
]);
/**
 * Shares its name with the value above, so one import serves both as a type and as the list of
 * kinds.
 */
export type OrvySearchSuggestionKind = ValueOf<typeof OrvySearchSuggestionKind>;

interface ShownResult {
  readonly id: string;
  readonly title: string;
  readonly subtitle: string;
  readonly imageUrl?: string;
  /** Stands in for a missing picture. */
  readonly icon: string;
}

/** Something that a search found, as a list shows it; the payload is what it stands for. */
export type SearchResultItem = ShownResult &
  (
    | { readonly kind: 'catalog'; readonly payload: TmdbListItem }
    | { readonly kind: 'live'; readonly payload: LiveChannel }
  );

/**
 * The picture may be missing, so the icon is set in any case: the TV for a series, the film for
 * all else.
 */
export function searchResultItemOfCatalogItem(
  item: TmdbListItem,
  texts: OrvyL10n,
): SearchResultItem {
  return {
    id: item.key,
    title: item.title,
    subtitle: searchResultSubtitle(texts, item),
    kind: 'catalog',
    payload: item,
    imageUrl: item.posterUrl,
    icon: item.mediaType === 'tv' ? tv : movie,
  };
}

/** Often versions of one channel, which their names tell apart. */
export function searchResultItemsOfChannels(
  channels: readonly LiveChannel[],
  texts: OrvyL10n,
): readonly SearchResultItem[] {
  // Made for the whole list at once, since a name can only be told apart from its neighbours. The
  // names keep the order of the channels.
  const names = disambiguateChannelNames(channels.map(({ name }) => name));
  return channels.map((channel, index) => {
    const group = liveGroupLabel(texts, channel.groupName);
    // A blank source name counts as none. With the group "World", " Mine " gives "World · Mine",
    // while blanks or no source give just "World".
    const sourceName = channel.sourceName?.trim();
    return {
      id: channel.id,
      title: names[index] ?? channel.name,
      subtitle: sourceName ? `${group} · ${sourceName}` : group,
      kind: 'live',
      payload: channel,
      imageUrl: channel.logoUrl?.toString(),
      icon: tv,
    };
  });
}
