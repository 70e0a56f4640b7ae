import type { AppSurface } from '../environment/app_surface.ts';
import type { OrvyLocale } from '../texts/orvy_locale.ts';
import type { EpgGuide } from './epg_guide.ts';
import type { EpisodeEndOffset } from './episode_end_offset.ts';
import type {
  DefaultVideoFit,
  NextEpisodeTiming,
  PlayerDecoderPreference,
  SubtitleMode,
  LiveDefaultView,
} from './setting_choices.ts';
import type { SortingRule } from './sorting_rule.ts';

/** All that the user can set. */
export interface AppSettings {
  /** None: the device's language. */
  readonly localeOverride: OrvyLocale | undefined;
  readonly preferredAudioLanguageCode: string | undefined;
  readonly subtitleMode: SubtitleMode;
  readonly autoplayNextEpisode: boolean;
  readonly nextEpisodeTiming: NextEpisodeTiming;
  readonly nextEpisodeOffset: EpisodeEndOffset;
  readonly defaultVideoFit: DefaultVideoFit;
  readonly decoderPreference: PlayerDecoderPreference;
  readonly surroundSoundEnabled: boolean;
  readonly adaptiveStreaming: boolean;
  readonly sortingRules: readonly SortingRule[] | undefined;

  readonly showAdultContent: boolean;
  readonly liveDefaultView: LiveDefaultView;
  readonly liveAutoPlayOnEntry: boolean;
  /** None: never configured. */
  readonly epgGuides: readonly EpgGuide[] | undefined;

  /** How the app presents itself to sources and guide servers. */
  readonly userAgent: string;
  readonly surfaceOverride: AppSurface | undefined;

  /** The terms in force, not earlier ones. */
  readonly legalAccepted: boolean;
  readonly crashReports: boolean;
  readonly audienceMeasurement: boolean;
}
