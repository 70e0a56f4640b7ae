/*
 * Lets the user pick how video fills the screen and which decoder plays it. Both groups show the
 * stored setting as selected and write a new choice straight back, so there is no draft and no
 * button to confirm.
 */
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { ChoiceGroup } from '../../../orvy_design/rows/choice_group.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { useAppSettings, useSettingsChange } from '../use_app_settings.ts';
import { decoderOptions, videoFitOptions } from './video_choices.ts';

export function VideoSettingsPage() {
  const texts = useTexts();
  const { settings: words } = texts;
  const { defaultVideoFit, decoderPreference } = useAppSettings();
  // The two groups write by different ways: the fit goes through its setter, setDefaultVideoFit,
  // inside change, while the decoder is saved as a plain field.
  const { change, save } = useSettingsChange();
  return (
    <SettingsSubpageScaffold title={words.video} backLabel={words.playback}>
      <SectionCard title={words.videoFit}>
        <ChoiceGroup
          options={videoFitOptions(texts)}
          selected={defaultVideoFit}
          onChanged={(fit) => change((settings) => settings.setDefaultVideoFit(fit))}
        />
      </SectionCard>
      <SectionCard title={words.decoder}>
        <ChoiceGroup
          options={decoderOptions(texts)}
          selected={decoderPreference}
          onChanged={(preference) => save({ decoderPreference: preference })}
        />
      </SectionCard>
    </SettingsSubpageScaffold>
  );
}
