/*
 * Describes what the search index stores of a film, series or episode, and builds such an entry
 * from a line of a playlist. The builder derives everything from title, group and address: it
 * normalizes the title first, gives up if no word is left, and then reads language, season,
 * episode, quality and year. What a playlist can't tell, such as ids of other databases, stays
 * null.
 */
import type { Address } from '../../platform/address/address.ts';
import { detectContentLanguage } from '../analysis/content_language.ts';
import { LanguageHints } from '../analysis/language_hints.ts';
import type { PlaybackLanguageSignal } from '../analysis/language_verdict.ts';
import { buildSearchText, normalizeTitle } from '../analysis/normalize_title.ts';
import { qualityWordOf } from '../analysis/quality_word.ts';
import { parseReleaseYear } from '../analysis/release_year.ts';
import { parseSeasonEpisode, seriesTitleOfEpisode } from '../analysis/season_episode.ts';
import { type StreamProtocol, streamProtocolOfUrl } from '../analysis/stream_protocol.ts';
import type { MediaKind } from './media_kind.ts';

/** One film, series or episode of a source, as the search index keeps it. */
export interface SearchIndexEntry {
  /** Unique over all sources. */
  readonly id: string;
  readonly sourceId: string;
  readonly mediaKind: MediaKind;
  /** As the provider writes it. */
  readonly title: string;
  readonly normalizedTitle: string;
  readonly normalizedAliases: readonly string[];
  /**
   * For a playlist entry the normalized series title is appended, so an episode is found by its
   * series as well.
   */
  readonly searchTextNormalized: string;
  readonly tmdbId: string | null;
  readonly imdbId: string | null;
  /**
   * A playlist entry has one only if its title contains a season and episode number.
   */
  readonly seriesTitle: string | null;
  readonly normalizedSeriesTitle: string | null;
  readonly seasonNumber: number | null;
  readonly episodeNumber: number | null;
  readonly streamId: number | null;
  readonly seriesId: number | null;
  readonly episodeId: number | null;
  readonly streamUrl: Address | null;
  readonly protocol: StreamProtocol;
  /** Without the dot. */
  readonly containerExtension: string | null;
  /**
   * For a playlist entry the quality word of the title or, without one, the whole group title.
   */
  readonly qualityHint: string | null;
  readonly groupTitle: string | null;
  readonly releaseYear: number | null;
  readonly posterUrl: string | null;
  readonly languageCodes: ReadonlySet<string>;
  readonly languageMulti: boolean;
  readonly languageSignal: PlaybackLanguageSignal;
  readonly lastIndexedAt: Date;
}

/** What the index reads of a playlist entry. */
export interface M3uItem {
  readonly title: string;
  readonly url: Address;
  readonly kind: MediaKind;
  readonly group: string | null;
  readonly logo: Address | null;
}

/**
 * Shares its name with the interface: types and values have separate namespaces, so one import
 * brings both.
 */
export const SearchIndexEntry = {
  /** The entry of a playlist's film or episode; null for a title without a single word. */
  fromM3uItem(item: M3uItem, sourceId: string, indexedAt: Date): SearchIndexEntry | null {
    const { title, url, group } = item;
    const normalizedTitle = normalizeTitle(title);
    // Checked before the other fields are read; the caller has to expect null and skip the item.
    if (normalizedTitle === '') return null;
    const language = detectContentLanguage(group, title, LanguageHints.empty);
    const number = parseSeasonEpisode(title);
    // Without a number this is null as well, and so are the normalized series title, season and
    // episode.
    const seriesTitle = number && seriesTitleOfEpisode(title, normalizedTitle);
    const normalizedSeriesTitle = seriesTitle === null ? null : normalizeTitle(seriesTitle);
    // The id is made of source and address, so the same address listed twice in a source gives the
    // same id, even under another title.
    return {
      id: `${sourceId}_${url.toString()}`,
      sourceId,
      mediaKind: item.kind,
      title,
      normalizedTitle,
      normalizedAliases: [],
      searchTextNormalized: [buildSearchText(title, normalizedTitle), normalizedSeriesTitle]
        .filter(Boolean)
        .join(' '),
      tmdbId: null,
      imdbId: null,
      seriesTitle,
      normalizedSeriesTitle,
      seasonNumber: number?.season ?? null,
      episodeNumber: number?.episode ?? null,
      streamId: null,
      seriesId: null,
      episodeId: null,
      streamUrl: url,
      protocol: streamProtocolOfUrl(url),
      containerExtension: null,
      qualityHint: qualityWordOf(title) ?? group,
      groupTitle: group,
      releaseYear: parseReleaseYear(title),
      posterUrl: item.logo?.toString() ?? null,
      languageCodes: language.languages,
      languageMulti: language.multi,
      languageSignal: language.signal,
      lastIndexedAt: indexedAt,
    };
  },
};
