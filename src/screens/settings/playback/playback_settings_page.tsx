/*
 * Draws the playback page of the settings: a card of rows that lead on to subpages, and a card of
 * switches for quality. The subtitles of the rows are worked out from the stored settings by the
 * label helpers, so the present choice can be read without opening the subpage. The switches keep
 * no state of their own: they show what useAppSettings gives and hand the new value to save under
 * the same field name.
 */
import { appSurfaceProvider } from '../../../core/environment/surface_detection.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { SettingsRow } from '../../../orvy_design/rows/settings_row.tsx';
import { ToggleRow } from '../../../orvy_design/rows/toggle_row.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { useAppSettings, useSettingsChange } from '../use_app_settings.ts';
import { NextEpisodeChoice } from './next_episode_choice.ts';
import { videoFitLabel } from './video_choices.ts';

export function PlaybackSettingsPage() {
  const texts = useTexts();
  const { settings: words } = texts;
  const router = useRouter();
  const settings = useAppSettings();
  // A switch passes just the field it stands for, such as { adaptiveStreaming: false }, and names
  // no other setting.
  const { save } = useSettingsChange();
  // Surround sound is offered on a TV alone. The divider of the adaptive switch hangs on the same
  // flag, since elsewhere that switch is the last row of its card and would draw a line above
  // nothing.
  const isTv = useProvider(appSurfaceProvider) === 'tv';
  return (
    <SettingsSubpageScaffold title={words.playback} description={words.playbackDescription}>
      <SectionCard>
        <SettingsRow
          label="playback:video"
          title={words.video}
          subtitle={videoFitLabel(texts, settings.defaultVideoFit)}
          hasChevron
          hasDivider
          onTap={() => void router.push('/settings/playback/video')}
        />
        <SettingsRow
          label="playback:next-episode"
          title={words.nextEpisode}
          subtitle={NextEpisodeChoice.label(texts, NextEpisodeChoice.of(settings))}
          hasChevron
          onTap={() => void router.push('/settings/playback/next-episode')}
        />
      </SectionCard>
      <SectionCard title={words.quality}>
        <ToggleRow
          label="playback:adaptive"
          title={words.adaptiveStreaming}
          subtitle={words.adaptiveStreamingDetail}
          value={settings.adaptiveStreaming}
          onChanged={(adaptiveStreaming) => save({ adaptiveStreaming })}
          hasDivider={isTv}
        />
        {isTv && (
          <ToggleRow
            label="playback:surround"
            title={words.surroundSound}
            subtitle={words.surroundSoundDetail}
            value={settings.surroundSoundEnabled}
            onChanged={(surroundSoundEnabled) => save({ surroundSoundEnabled })}
          />
        )}
      </SectionCard>
    </SettingsSubpageScaffold>
  );
}
