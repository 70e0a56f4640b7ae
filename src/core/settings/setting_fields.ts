/*
 * Ties each setting to its preference key, its default and the functions that read and write it.
 * LocalSettingsStore goes through this table to load the settings, and compares written forms to
 * find what a save changed. Reading undefined must give the default, because the store falls back
 * to that when a stored value is damaged. Writing undefined removes the key, so the setting reads
 * as its default again.
 */
import { AppSurface } from '../environment/app_surface.ts';
import { normalizeLanguageCode } from '../languages/language_names.ts';
import { OrvyLocale } from '../texts/orvy_locale.ts';
import type { AppSettings } from './app_settings.ts';
import { EpgGuide } from './epg_guide.ts';
import { EpisodeEndOffset } from './episode_end_offset.ts';
import { LEGAL_VERSION } from './legal_version.ts';
import {
  DefaultVideoFit,
  NextEpisodeTiming,
  PlayerDecoderPreference,
  SubtitleMode,
  LiveDefaultView,
} from './setting_choices.ts';
import {
  choiceField,
  flagField,
  listField,
  type SettingField,
  textField,
} from './setting_field.ts';
import { SortingRule } from './sorting_rule.ts';

export type SettingName = keyof AppSettings;

/** Many panels answer only players they know. */
const DEFAULT_USER_AGENT = 'IPTVSmartersPro';
const DEFAULT_OFFSET: EpisodeEndOffset = { value: 60, isPercent: false };

/** The preference, the default and the stored form of every setting. */
export const settingFields: {
  /**
   * The mapped type makes the compiler refuse the table when a setting of AppSettings has no
   * field, or one of another value type.
   */
  readonly [Name in SettingName]: SettingField<AppSettings[Name]>;
} = {
  localeOverride: choiceField('settings.locale', OrvyLocale, undefined),
  preferredAudioLanguageCode: textField(
    'settings.preferredAudioLanguageCode',
    normalizeLanguageCode,
    normalizeLanguageCode,
  ),
  subtitleMode: choiceField('settings.subtitleMode', SubtitleMode, 'off'),
  autoplayNextEpisode: flagField('settings.autoplayNextEpisode', true),
  nextEpisodeTiming: choiceField('settings.nextEpisodeTiming', NextEpisodeTiming, 'end'),
  nextEpisodeOffset: textField('settings.nextEpisodeOffset', readOffset, EpisodeEndOffset.format),
  defaultVideoFit: choiceField('settings.defaultVideoFit', DefaultVideoFit, 'fit'),
  decoderPreference: choiceField('settings.decoderPreference', PlayerDecoderPreference, 'auto'),
  surroundSoundEnabled: flagField('settings.surroundSoundEnabled', false),
  adaptiveStreaming: flagField('settings.adaptiveStreaming', true),
  sortingRules: listField('settings.sortingRules', SortingRule),

  showAdultContent: flagField('settings.showAdultContent', false),
  liveDefaultView: choiceField('settings.liveDefaultView', LiveDefaultView, 'channels'),
  liveAutoPlayOnEntry: flagField('settings.liveAutoPlayOnEntry.v2', true),
  epgGuides: listField('settings.epgGuides', EpgGuide),

  userAgent: textField(
    'settings.userAgent',
    (text) => text?.trim() || DEFAULT_USER_AGENT,
    (text) => (text.trim() === DEFAULT_USER_AGENT ? undefined : text.trim() || undefined),
  ),
  surfaceOverride: choiceField('settings.surfaceOverride', AppSurface, undefined),

  legalAccepted: textField(
    'settings.legal.acceptedVersion',
    (version) => version === LEGAL_VERSION,
    (accepted) => (accepted ? LEGAL_VERSION : undefined),
  ),
  crashReports: flagField('settings.privacy.crashReports', true),
  audienceMeasurement: flagField('settings.privacy.audienceMeasurement', true),
};

/**
 * Object.keys is typed as plain strings; the cast holds as long as the table has no keys beyond
 * AppSettings. Changes are written in this order.
 */
export const settingNames = Object.keys(settingFields) as readonly SettingName[];

function readOffset(text: string | undefined): EpisodeEndOffset {
  // Nothing stored gives 60 seconds. '90s' parses to 90 seconds and '5%' to 5 percent, while '90'
  // lacks a unit and gives undefined.
  const offset = text === undefined ? DEFAULT_OFFSET : EpisodeEndOffset.parse(text);
  // The store catches this, reports it once per setting and reads again with undefined, which ends
  // in the default.
  if (!offset)
    throw new TypeError('The offset of the next episode is neither seconds nor percent.');
  return offset;
}
