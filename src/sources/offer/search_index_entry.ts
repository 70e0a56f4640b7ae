/*
 * Builds the search index's record of a playlist item, mostly from its title, group and address.
 * The normalized title comes first, since an empty one ends the work and both the series title and
 * the search text are built with it. Season and episode are looked for only if the item's kind is
 * episode, and the series title only if they were found. Fields such as tmdbId and seriesId are
 * left unset by fromM3uItem.
 */
import type { Address } from '../../platform/address/address.ts';
import { detectContentLanguage } from '../../titles/language/content_language.ts';
import { LanguageHints } from '../../titles/language/language_hints.ts';
import type { PlaybackLanguageSignal } from '../../titles/language/language_verdict.ts';
import { buildSearchText, normalizeTitle } from '../../titles/names/normalize_title.ts';
import { qualityWordOf } from '../../titles/names/quality_word.ts';
import { parseReleaseYear } from '../../titles/names/release_year.ts';
import { parseSeasonEpisode, seriesTitleOfEpisode } from '../../titles/names/season_episode.ts';
import type { MediaKind } from './media_kind.ts';
import type { StreamProtocol } from './stream_protocol.ts';
import { streamProtocolOfUrl } from './stream_protocol.ts';

/** One film, series or episode of a source, as the search index keeps it. */
export interface SearchIndexEntry {
  /** Unique over all sources. */
  readonly id: string;
  readonly sourceId: string;
  readonly mediaKind: MediaKind;
  /** As the provider writes it. */
  readonly title: string;
  readonly normalizedTitle: string;
  /**
   * Empty for entries made from a playlist.
   */
  readonly normalizedAliases: readonly string[];
  /**
   * For a playlist entry, the title's search text followed by the normalized series title if there
   * is one: "stranger things s01e02 stranger things".
   */
  readonly searchTextNormalized: string;
  readonly tmdbId?: string;
  readonly imdbId?: string;
  readonly seriesTitle?: string;
  readonly normalizedSeriesTitle?: string;
  readonly seasonNumber?: number;
  readonly episodeNumber?: number;
  readonly streamId?: number;
  readonly seriesId?: number;
  readonly episodeId?: number;
  readonly streamUrl?: Address;
  readonly protocol: StreamProtocol;
  /** Without the dot. */
  readonly containerExtension?: string;
  /**
   * For a playlist entry, the quality word of the title, such as 1080p, or else the group's name
   * as it is.
   */
  readonly qualityHint?: string;
  readonly groupTitle?: string;
  readonly releaseYear?: number;
  readonly posterUrl?: string;
  readonly languageCodes: ReadonlySet<string>;
  readonly languageMulti: boolean;
  readonly languageSignal: PlaybackLanguageSignal;
  /**
   * For a playlist entry, handed in by the caller and not read from the clock.
   */
  readonly lastIndexedAt: Date;
}

/** What the index reads of a playlist entry. */
export interface M3uItem {
  readonly title: string;
  readonly url: Address;
  /** What its id is made from, if that isn't the address. */
  readonly writtenUrl?: Address;
  readonly kind: MediaKind;
  readonly group?: string;
  readonly logo?: Address;
}

export const SearchIndexEntry = {
  /** The entry of a playlist's film or episode; none for a title without a single word. */
  fromM3uItem(item: M3uItem, sourceId: string, indexedAt: Date): SearchIndexEntry | undefined {
    const { title, url, writtenUrl = url, group } = item;
    const normalizedTitle = normalizeTitle(title);
    // A title like " - " leaves nothing to search by.
    if (normalizedTitle === '') return undefined;
    const language = detectContentLanguage(group, title, LanguageHints.empty);
    // For a film the numbers stay unread, or "3-10 to Yuma (2007)" would be of season 3.
    const number = item.kind === 'episode' ? parseSeasonEpisode(title, true) : undefined;
    const seriesTitle = number && seriesTitleOfEpisode(title, normalizedTitle, true);
    // Stays undefined without a series title, and filter(Boolean) then keeps it out of the search
    // text.
    const normalizedSeriesTitle =
      seriesTitle === undefined ? undefined : normalizeTitle(seriesTitle);
    return {
      id: `${sourceId}_${writtenUrl.toString()}`,
      sourceId,
      mediaKind: item.kind,
      title,
      normalizedTitle,
      normalizedAliases: [],
      searchTextNormalized: [buildSearchText(title, normalizedTitle), normalizedSeriesTitle]
        .filter(Boolean)
        .join(' '),
      seriesTitle,
      normalizedSeriesTitle,
      seasonNumber: number?.season,
      episodeNumber: number?.episode,
      streamUrl: url,
      protocol: streamProtocolOfUrl(url),
      qualityHint: qualityWordOf(title) ?? group,
      groupTitle: group,
      releaseYear: parseReleaseYear(title),
      posterUrl: item.logo?.toString(),
      languageCodes: language.languages,
      languageMulti: language.multi,
      languageSignal: language.signal,
      lastIndexedAt: indexedAt,
    };
  },
};
