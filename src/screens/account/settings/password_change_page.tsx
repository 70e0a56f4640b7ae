/*
 * Takes the present password and a new one, and closes itself once the change has gone through.
 * Checks made here and faults from sending end in the same errorText, shown by one FormError. Both
 * the last field and the button lead to submit, which checks first and leaves the sending to
 * useFormAction.
 */
import { useState } from 'react';
import { credentialsApiProvider } from '../../../account/auth/credentials_api.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useAppSnackBar } from '../../../orvy_design/notices/use_app_snack_bar.ts';
import { Form, FormError, SubmitButton } from '../../../orvy_design/pages/form_parts.tsx';
import { StepScaffold } from '../../../orvy_design/pages/step_scaffold.tsx';
import { OrvyTextField } from '../../../orvy_design/text_field/orvy_text_field.tsx';
import { useProviders } from '../../../platform/providers/react.tsx';
import { NewPasswordFields, useNewPassword } from '../new_password_fields.tsx';
import { useFormAction } from '../use_form_action.ts';

/** For whoever knows the present password. */
export function PasswordChangePage({ onClose }: { onClose: () => void }) {
  const { account: texts } = useTexts();
  const providers = useProviders();
  const showAppSnackBar = useAppSnackBar();
  const { run, isBusy, errorText, setErrorText } = useFormAction('password');
  const [current, setCurrent] = useState('');
  // Gets setErrorText so that the new fields report in the same place as the rest of the form.
  const password = useNewPassword(setErrorText);
  const submit = () => {
    // Checked before the new password is read, so with several faults this message comes first.
    // Only an empty field stops here; whether the password is right shows when it is sent.
    if (current === '') {
      setErrorText(texts.enterPassword);
      return;
    }
    const newPassword = password.read();
    // Without a usable new password nothing is sent.
    if (!newPassword) return;
    run(async () => {
      const change = { currentPassword: current, newPassword };
      // If this throws, the two lines below are skipped: useFormAction shows the message and the
      // page stays open with what was typed.
      await providers.read(credentialsApiProvider).changePassword(change);
      showAppSnackBar(texts.passwordIsChanged);
      onClose();
    });
  };
  return (
    <StepScaffold title={texts.changePassword} message={texts.passwordRule} onBack={onClose}>
      <Form>
        <OrvyTextField
          fieldKey="password:current"
          label={texts.currentPassword}
          value={current}
          onChanged={setCurrent}
          obscureText
          autoComplete="current-password"
          autofocus
        />
        <NewPasswordFields {...password.fields} onSubmitted={submit} />
        <FormError text={errorText} />
        <SubmitButton text={texts.changePassword} isBusy={isBusy} onSubmit={submit} />
      </Form>
    </StepScaffold>
  );
}
