import type { Address } from '../../platform/address/address.ts';
import type { MediaKind } from '../../sources/offer/media_kind.ts';
import type { StreamProtocol } from '../../sources/offer/stream_protocol.ts';
import type { PlaybackLanguageSignal } from '../../titles/language/language_verdict.ts';
import type { PlayedVersion } from '../../watch_state/played_version.ts';
import type { PlaybackMatchKind } from '../search_index/match_by_title.ts';
import type { PlaybackEpisodeEntry } from './playback_episode_entry.ts';
import type { StreamOrigin } from './stream_origin.ts';

/** What only an addon tells of a stream. */
interface AddonOffer {
  /** In its answer: among equals the addon knows best. */
  readonly place: number;
  readonly mustBeFetched: boolean;
  /** The higher, the more it seems to be a clip that says something, and no film. */
  readonly notice?: number;
  /** What the stream is known by, since its description changes each day. */
  readonly file?: string;
  /** The only language of its subtitles, which it may show to everybody. */
  readonly readers?: string;
  /** Shared by what is alike in all episodes. */
  readonly group?: string;
}

/** One way to play a film or an episode, from one of the user's sources. */
export interface StreamCandidate {
  /** Unique among those of a title. */
  readonly id: string;
  readonly sourceId: string;
  readonly sourceName: string;
  /** What people see of it. */
  readonly label: string;
  readonly url: Address;
  /** None where the address lasts. */
  readonly origin?: StreamOrigin;
  /** What it plays under. */
  readonly title: string;
  readonly mediaKind: MediaKind;
  readonly protocol: StreamProtocol;
  readonly headers: Readonly<Record<string, string>>;
  readonly qualityLabel?: string;
  readonly sizeBytes?: number;
  /** How sure it is that this is the title, normally from 0 to 1. */
  readonly confidence?: number;
  /** The name that it was found under. */
  readonly matchedTitle?: string;
  readonly tmdbId?: string;
  /** Shared by the episodes of a series in one source. */
  readonly seriesId?: number;
  /** Of the series, if its name tells: "Ghosts (US)". */
  readonly country?: string;
  /** People played the title from it before, or from its series. */
  readonly wasChosen?: boolean;
  readonly languages: ReadonlySet<string>;
  /** It has several languages, any of which may be the wanted one. */
  readonly multiLanguage: boolean;
  /** Its language is only read, not heard. */
  readonly isSubtitled?: boolean;
  /** What is likely heard, though nothing tells it. */
  readonly likelyLanguage?: string;
  readonly matchKind: PlaybackMatchKind;
  /** Of a film that only a source has, the very stream that was opened. */
  readonly isItself?: boolean;
  readonly languageSignal: PlaybackLanguageSignal;
  /** None for what the search index has. */
  readonly offer?: AddonOffer;
  /** The episodes that follow in the same source. */
  readonly episodes: readonly PlaybackEpisodeEntry[];
}

type SpokenStream = Pick<
  StreamCandidate,
  | 'sourceId'
  | 'seriesId'
  | 'label'
  | 'matchedTitle'
  | 'languages'
  | 'multiLanguage'
  | 'isSubtitled'
  | 'qualityLabel'
  | 'offer'
>;

export const StreamCandidate = {
  /** Its language, when it has exactly one. */
  singleLanguage({ languages }: StreamCandidate): string | undefined {
    return languages.size === 1 ? [...languages][0] : undefined;
  },

  /** What of it people go on with. */
  version(candidate: SpokenStream): PlayedVersion {
    const { sourceId, seriesId, label, matchedTitle: name, languages, multiLanguage } = candidate;
    const language = multiLanguage ? 'multi' : [...languages].toSorted().join();
    const isSubtitled = candidate.isSubtitled ?? false;
    const version = { language, isSubtitled, sourceId, seriesId, label, name };
    const { offer, qualityLabel: quality } = candidate;
    if (!offer) return version;
    return { ...version, label: offer.file ?? label, about: label, quality, group: offer.group };
  },
};
