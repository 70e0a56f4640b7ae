/*
 * Shows the switches for crash reports, audience measurement and adult content. Their values come
 * from the stored settings and their presses go back there, so the page itself holds nothing that
 * could differ from the store.
 */
import { useTexts } from '../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { SectionCard } from '../../orvy_design/rows/section_card.tsx';
import { ToggleRow } from '../../orvy_design/rows/toggle_row.tsx';
import { useAppSettings, useSettingsChange } from './use_app_settings.ts';

export function PrivacySettingsPage() {
  const { settings: words } = useTexts();
  const { crashReports, audienceMeasurement, showAdultContent } = useAppSettings();
  // Crash reports and audience measurement go through setters of their own by way of change; adult
  // content is a plain field for save. Keep a switch on its present way when moving it, as the
  // setter is the place the page relies on for the whole of that change.
  const { change, save } = useSettingsChange();
  return (
    <SettingsSubpageScaffold title={words.privacy} description={words.privacyDescription}>
      <SectionCard>
        <ToggleRow
          label="privacy:crash-reports"
          title={words.crashReports}
          subtitle={words.crashReportsDetail}
          value={crashReports}
          onChanged={(wanted) => change((settings) => settings.setCrashReports(wanted))}
          hasDivider
        />
        <ToggleRow
          label="privacy:audience"
          title={words.audienceMeasurement}
          subtitle={words.audienceMeasurementDetail}
          value={audienceMeasurement}
          onChanged={(wanted) => change((settings) => settings.setAudienceMeasurement(wanted))}
        />
      </SectionCard>
      <SectionCard title={words.content}>
        <ToggleRow
          label="privacy:adult-content"
          title={words.adultContent}
          subtitle={words.adultContentDetail}
          value={showAdultContent}
          onChanged={(wanted) => save({ showAdultContent: wanted })}
        />
      </SectionCard>
    </SettingsSubpageScaffold>
  );
}
