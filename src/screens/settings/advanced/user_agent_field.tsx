/*
 * Edits the user agent that is kept in the settings. What is typed stays in this component until
 * it is saved; then the stored form replaces it, so field and settings agree again and the button
 * goes off.
 */
import { useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { OutlinedButton } from '../../../orvy_design/controls/button.tsx';
import { useAppSnackBar } from '../../../orvy_design/notices/use_app_snack_bar.ts';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { OrvyTextField } from '../../../orvy_design/text_field/orvy_text_field.tsx';
import styles from '../card_form.module.css';
import { useAppSettings, useSettingsChange } from '../use_app_settings.ts';

/** How the app introduces itself to sources; an empty name is the usual one. */
export function UserAgentField() {
  const { settings: words } = useTexts();
  const { userAgent } = useAppSettings();
  const { change } = useSettingsChange();
  const showAppSnackBar = useAppSnackBar();
  // The setting is only the starting text. If it changes elsewhere while this field is open, the
  // typed text stays.
  const [typed, setTyped] = useState(userAgent);
  // Spaces at either end do not count: with "abc" stored, " abc " is no change and the button
  // stays off.
  const isChanged = typed.trim() !== userAgent;
  // The field's submit key runs this as well, even when nothing has changed.
  const save = () =>
    change(async (settings) => {
      // The settings return what they kept, which may differ from what was typed, and the field
      // takes over that form. The notice follows only once the save has gone through.
      const saved = await settings.save({ userAgent: typed });
      setTyped(saved.userAgent);
      showAppSnackBar(words.saved);
    });
  return (
    <SectionCard title={words.userAgent}>
      <div className={styles.form}>
        <OrvyTextField
          fieldKey="advanced:user-agent"
          spokenName={words.userAgent}
          autoCapitalize="none"
          value={typed}
          onChanged={setTyped}
          helperText={words.userAgentDetail}
          onSubmitted={save}
        />
        <OutlinedButton onPressed={isChanged ? save : undefined}>{words.save}</OutlinedButton>
      </div>
    </SectionCard>
  );
}
