import { useState } from 'react';
import { useTexts } from '../../core/texts/use_texts.ts';
import { TextButton } from '../../orvy_design/controls/button.tsx';
import { AlertDialog, DialogButtons } from '../../orvy_design/dialogs/alert_dialog.tsx';
import { OrvyTextField } from '../../orvy_design/text_field/orvy_text_field.tsx';
import styles from './profile_pin_dialog.module.css';

const PIN_LENGTH = 4;

export interface PinDialogProps {
  readonly title: string;
  /** What was wrong with the last PIN. */
  readonly errorText?: string | undefined;
  /** One that is being chosen can be read, or nobody would notice a slip. */
  readonly isNew?: boolean;
  /** None when it was given up. */
  readonly onEntered: (pin?: string) => void;
}

/** Takes a PIN with a keyboard; the last digit sends it. */
export function ProfilePinDialog({ title, errorText, isNew = false, onEntered }: PinDialogProps) {
  const { common, profiles } = useTexts();
  const [pin, setPin] = useState('');
  const change = (text: string) => {
    const next = text.replaceAll(/\D/g, '').slice(0, PIN_LENGTH);
    setPin(next);
    if (next.length === PIN_LENGTH) onEntered(next);
  };
  return (
    <AlertDialog title={title}>
      <div className={styles.field}>
        <OrvyTextField
          fieldKey="pin:field"
          hint={profiles.pinHint}
          value={pin}
          onChanged={change}
          obscureText={!isNew}
          errorText={errorText}
          inputMode="numeric"
          autofocus
        />
      </div>
      <DialogButtons>
        <TextButton onPressed={() => onEntered()}>{common.cancel}</TextButton>
      </DialogButtons>
    </AlertDialog>
  );
}
