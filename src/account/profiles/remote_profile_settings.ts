import { normalizeLanguageCode } from '../../core/languages/language_names.ts';
import type { AppSettings } from '../../core/settings/app_settings.ts';
import { EpgGuide } from '../../core/settings/epg_guide.ts';
import { DefaultVideoFit, SubtitleMode } from '../../core/settings/setting_choices.ts';
import { type ItemForm, itemsFromJson } from '../../core/settings/setting_field.ts';
import { SortingRule } from '../../core/settings/sorting_rule.ts';
import { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import { type JsonObject, numberMember, textMember } from '../../platform/json/json_object.ts';

/** The settings that the backend keeps for each profile. */
export type ProfileSettings = Pick<
  AppSettings,
  | 'localeOverride'
  | 'preferredAudioLanguageCode'
  | 'autoplayNextEpisode'
  | 'sortingRules'
  | 'epgGuides'
  | 'subtitleMode'
  | 'adaptiveStreaming'
  | 'defaultVideoFit'
>;

/** What the backend sent: a member without a value clears the setting, a missing one leaves it. */
export type RemoteProfileSettings = Partial<ProfileSettings> &
  Pick<ProfileSettings, 'autoplayNextEpisode'>;

export const RemoteProfileSettings = {
  fromJson(json: JsonObject): RemoteProfileSettings {
    // Both are of no use here, but a wrong one tells that this is another document.
    textMember(json, 'updated_at', '');
    numberMember(json, 'version', 0);
    const has = (name: string): boolean => Object.hasOwn(json, name);
    const text = (name: string): string => textMember(json, name, '');
    return {
      autoplayNextEpisode: json.autoplay_next_episode !== false,
      ...(has('locale_override') && {
        localeOverride: OrvyLocale.fromText(json.locale_override),
      }),
      ...(has('preferred_audio_language_code') && {
        preferredAudioLanguageCode: normalizeLanguageCode(text('preferred_audio_language_code')),
      }),
      ...(has('subtitle_mode') && {
        subtitleMode: SubtitleMode.fromText(text('subtitle_mode'), 'off'),
      }),
      ...(has('sorting_rules') && { sortingRules: listMember(json, 'sorting_rules', SortingRule) }),
      ...(has('epg_guides') && { epgGuides: listMember(json, 'epg_guides', EpgGuide) }),
      ...(has('adaptive_streaming') && { adaptiveStreaming: json.adaptive_streaming !== false }),
      ...(has('default_video_fit') && {
        defaultVideoFit: DefaultVideoFit.fromText(text('default_video_fit'), 'fit'),
      }),
    };
  },

  /** Of the settings that are named, with null for what is cleared. */
  toJson(settings: Partial<ProfileSettings>): JsonObject {
    const { subtitleMode, defaultVideoFit } = settings;
    const members: Record<keyof ProfileSettings, JsonObject> = {
      localeOverride: { locale_override: settings.localeOverride ?? null },
      preferredAudioLanguageCode: {
        preferred_audio_language_code: settings.preferredAudioLanguageCode ?? null,
      },
      autoplayNextEpisode: { autoplay_next_episode: settings.autoplayNextEpisode },
      subtitleMode: { subtitle_mode: subtitleMode && SubtitleMode.textOf(subtitleMode) },
      sortingRules: { sorting_rules: settings.sortingRules?.map(SortingRule.toJson) ?? null },
      epgGuides: { epg_guides: settings.epgGuides?.map(EpgGuide.toJson) ?? null },
      adaptiveStreaming: { adaptive_streaming: settings.adaptiveStreaming },
      defaultVideoFit: {
        default_video_fit: defaultVideoFit && DefaultVideoFit.textOf(defaultVideoFit),
      },
    };
    const named = Object.entries(members).filter(([name]) => Object.hasOwn(settings, name));
    return Object.assign({}, ...named.map(([, member]) => member)) as JsonObject;
  },
};

function listMember<Item>(
  json: JsonObject,
  name: string,
  form: ItemForm<Item>,
): Item[] | undefined {
  const list = json[name];
  if (list === null) return undefined;
  if (!Array.isArray(list)) throw new TypeError(`The member "${name}" is not a list.`);
  return itemsFromJson(list, form);
}
