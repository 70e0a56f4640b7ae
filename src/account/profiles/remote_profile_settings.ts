/*
 * Translates the settings that the backend keeps for a profile into the app's form and back, and
 * finds where the two sides differ. fromJson gives an object with the members that were sent, plus
 * autoplayNextEpisode in any case. differences compares such an object with the app's settings,
 * and toJson writes the complete set. A missing member and one that is undefined mean different
 * things here, so presence is tested with Object.hasOwn and not by the value.
 */
import { normalizeLanguageCode } from '../../core/languages/language_names.ts';
import type { AppSettings } from '../../core/settings/app_settings.ts';
import { EpgGuide } from '../../core/settings/epg_guide.ts';
import { DefaultVideoFit, SubtitleMode } from '../../core/settings/setting_choices.ts';
import { type ItemForm, itemsFromJson } from '../../core/settings/setting_field.ts';
import {
  settingFields,
  type SettingName,
  settingNames,
} from '../../core/settings/setting_fields.ts';
import { SortingRule } from '../../core/settings/sorting_rule.ts';
import { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import { type JsonObject, numberMember, textMember } from '../../platform/json/json_object.ts';
import { sameValue } from '../../platform/providers/providers.ts';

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

/**
 * The satisfies clause has the compiler refuse a missing or a surplus name, so the set cannot
 * drift away from ProfileSettings.
 */
const NAMES: ReadonlySet<string> = new Set(
  Object.keys({
    localeOverride: true,
    preferredAudioLanguageCode: true,
    autoplayNextEpisode: true,
    sortingRules: true,
    epgGuides: true,
    subtitleMode: true,
    adaptiveStreaming: true,
    defaultVideoFit: true,
  } satisfies Record<keyof ProfileSettings, true>),
);

export function isProfileSetting(name: string): boolean {
  return NAMES.has(name);
}

/** What the backend sent: a member without a value clears the setting, a missing one leaves it. */
export type RemoteProfileSettings = Partial<ProfileSettings> &
  Pick<ProfileSettings, 'autoplayNextEpisode'>;

export const RemoteProfileSettings = {
  // Forgives unknown values but not wrong kinds: 'Zoom' as the video fit becomes 'fit', while a
  // number in its place throws a TypeError. The switches are off only for an exact false, so 'no'
  // leaves them on.
  fromJson(json: JsonObject): RemoteProfileSettings {
    // Both are of no use here, but a wrong one tells that this is another document.
    textMember(json, 'updated_at', '');
    numberMember(json, 'version', 0);
    // Spreading false adds nothing, so a member that was not sent leaves no key behind. One that
    // was sent as null passes this check.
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

  /** The settings that are others here. What the backend says nothing of is at its default there. */
  differences(remote: Partial<AppSettings>, settings: AppSettings): readonly SettingName[] {
    // A key that is present with undefined was cleared, and is compared as undefined. Only a
    // missing key takes the default.
    const thereOf = (name: SettingName): unknown =>
      Object.hasOwn(remote, name) ? remote[name] : settingFields[name].read(undefined);
    return settingNames.filter(
      (name) => isProfileSetting(name) && !sameValue(settings[name], thereOf(name)),
    );
  },

  /** With null for what is not chosen. */
  toJson(settings: ProfileSettings): JsonObject {
    // Names every member, because null is what says that nothing is chosen. Only undefined turns
    // into null; an empty list is sent as an empty list.
    return {
      locale_override: settings.localeOverride ?? null,
      preferred_audio_language_code: settings.preferredAudioLanguageCode ?? null,
      autoplay_next_episode: settings.autoplayNextEpisode,
      subtitle_mode: SubtitleMode.textOf(settings.subtitleMode),
      sorting_rules: settings.sortingRules?.map(SortingRule.toJson) ?? null,
      epg_guides: settings.epgGuides?.map(EpgGuide.toJson) ?? null,
      adaptive_streaming: settings.adaptiveStreaming,
      default_video_fit: DefaultVideoFit.textOf(settings.defaultVideoFit),
    };
  },
};

function listMember<Item>(
  json: JsonObject,
  name: string,
  form: ItemForm<Item>,
): Item[] | undefined {
  const list = json[name];
  // Null means no choice, which is not the same as an empty list. Callers check first that the
  // member exists, since a missing one would throw below.
  if (list === null) return undefined;
  if (!Array.isArray(list)) throw new TypeError(`The member "${name}" is not a list.`);
  // A bad item costs only itself: a 3 beside one good rule gives a list of one.
  return itemsFromJson(list, form);
}
