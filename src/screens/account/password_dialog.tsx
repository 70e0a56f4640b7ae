/*
 * Asks for the account password in a confirm dialog and hands it back as a promise. The caller
 * supplies the wording and decides what to do with the answer; nothing here checks whether the
 * password is right.
 */
import { useState } from 'react';
import { useTexts } from '../../core/texts/use_texts.ts';
import {
  ConfirmDialog,
  type ConfirmDialogProps,
} from '../../orvy_design/dialogs/confirm_dialog.tsx';
import { showDialog } from '../../orvy_design/dialogs/show_dialog.tsx';
import { OrvyTextField } from '../../orvy_design/text_field/orvy_text_field.tsx';
import type { Router } from '../../platform/navigator/router.ts';

/**
 * The parts of the dialog that the caller words. Focus and callbacks stay with PasswordDialog.
 */
type Question = Pick<ConfirmDialogProps, 'title' | 'message' | 'confirmLabel' | 'tone'>;

/** Asks for the password of the account before something is done. None: it was given up. */
export function askForPassword(router: Router, question: Question): Promise<string | undefined> {
  return showDialog<string>(router, (close) => (
    <PasswordDialog question={question} onAnswer={close} />
  ));
}

interface PasswordDialogProps {
  readonly question: Question;
  /**
   * Called without a password when the question is cancelled.
   */
  readonly onAnswer: (password?: string) => void;
}

function PasswordDialog({ question, onAnswer }: PasswordDialogProps) {
  const { account: texts } = useTexts();
  const [password, setPassword] = useState('');
  // Trimming serves the test alone. Three spaces leave nothing to confirm, by button or by Enter,
  // while " abc " is answered with its spaces, as they may belong to the password.
  const confirm = password.trim() === '' ? undefined : () => onAnswer(password);
  return (
    <ConfirmDialog
      {...question}
      focusCancel={false}
      onConfirm={confirm}
      onCancel={() => onAnswer()}
    >
      <OrvyTextField
        fieldKey="dialog:password"
        label={texts.password}
        value={password}
        onChanged={setPassword}
        obscureText
        autoComplete="current-password"
        enterKeyHint="go"
        autofocus
        onSubmitted={() => confirm?.()}
      />
    </ConfirmDialog>
  );
}
