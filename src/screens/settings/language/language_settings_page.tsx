/*
 * Puts three choices on one page: the language of the app, the preferred audio language and when
 * subtitles show. The page keeps no state: it reads the current values from the app settings, and
 * each choice saves just the one field that it changes.
 */
import type { SubtitleMode } from '../../../core/settings/setting_choices.ts';
import { OrvyLocale } from '../../../core/texts/orvy_locale.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { ChoiceGroup } from '../../../orvy_design/rows/choice_group.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { useAppSettings, useSettingsChange } from '../use_app_settings.ts';
import { AudioLanguagePicker } from './audio_language_picker.tsx';
import { localeName } from './locale_name.ts';

export function LanguageSettingsPage() {
  const texts = useTexts();
  const { settings: words } = texts;
  // The first two may be undefined, which is a choice as well: the app or the audio then follows
  // the default, and the matching first row is selected.
  const { localeOverride, preferredAudioLanguageCode, subtitleMode } = useAppSettings();
  const { save } = useSettingsChange();
  // The leading undefined becomes the row for the language of the device, which localeName labels.
  // Choosing it saves undefined and so takes back an earlier choice.
  const locales = [undefined, ...OrvyLocale.values];
  return (
    <SettingsSubpageScaffold title={words.language} description={words.languageDescription}>
      <SectionCard title={words.appLanguage}>
        <ChoiceGroup
          options={locales.map((value) => ({ value, label: localeName(texts, value) }))}
          selected={localeOverride}
          onChanged={(locale) => save({ localeOverride: locale })}
        />
      </SectionCard>
      <AudioLanguagePicker
        selected={preferredAudioLanguageCode}
        onChanged={(code) => save({ preferredAudioLanguageCode: code })}
      />
      <SectionCard title={words.subtitles}>
        <ChoiceGroup<SubtitleMode>
          options={[
            { value: 'off', label: words.subtitlesOff },
            {
              value: 'uiOnForeignAudio',
              label: words.subtitlesOnForeignAudio,
              description: words.subtitlesOnForeignAudioDetail,
            },
          ]}
          selected={subtitleMode}
          onChanged={(mode) => save({ subtitleMode: mode })}
        />
      </SectionCard>
    </SettingsSubpageScaffold>
  );
}
