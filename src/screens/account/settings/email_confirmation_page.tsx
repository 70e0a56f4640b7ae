/*
 * Confirms the email address of the account in two stages on one page: a button has a code mailed,
 * then a form takes that code. isSent picks the stage, and both share one form action, so busy
 * state and error text carry over between them. A confirmed code reloads the account before the
 * page closes. Opening the page sends nothing by itself.
 */
import { useState } from 'react';
import { VerificationCode } from '../../../account/auth/credentials.ts';
import { credentialsApiProvider } from '../../../account/auth/credentials_api.ts';
import { reloadAccount } from '../../../account/profiles/delete_profile.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useAppSnackBar } from '../../../orvy_design/notices/use_app_snack_bar.ts';
import {
  Form,
  FormError,
  FormLinks,
  SubmitButton,
} from '../../../orvy_design/pages/form_parts.tsx';
import { PillButton } from '../../../orvy_design/pages/pill_button.tsx';
import { StepScaffold } from '../../../orvy_design/pages/step_scaffold.tsx';
import { OrvyTextField } from '../../../orvy_design/text_field/orvy_text_field.tsx';
import { useProviders } from '../../../platform/providers/react.tsx';
import { useFormAction } from '../use_form_action.ts';
import { useResendCooldown } from '../use_resend_cooldown.ts';

interface EmailConfirmationPageProps {
  /**
   * Shown in the message and sent along with the code. The request for the mail doesn't carry it.
   */
  readonly email: string;
  readonly onClose: () => void;
}

/** Proves with a mailed code whose address it is. */
export function EmailConfirmationPage({ email, onClose }: EmailConfirmationPageProps) {
  const { account: texts } = useTexts();
  const providers = useProviders();
  const showAppSnackBar = useAppSnackBar();
  const { run, isBusy, errorText, setErrorText } = useFormAction('code');
  const { waitS, startResendCooldown } = useResendCooldown();
  const [isSent, setIsSent] = useState(false);
  const [code, setCode] = useState('');
  const api = providers.read(credentialsApiProvider);

  // Serves the first request and the resend link. If the request fails, the lines after the await
  // are skipped: the first stage stays, and no wait begins. On a resend isSent is already true, so
  // the form and the typed code remain.
  const send = () =>
    run(async () => {
      await api.sendEmailVerification();
      startResendCooldown();
      setIsSent(true);
    });
  // Used by the button and by Enter. A code of the wrong form is turned down here without a
  // request.
  const confirm = () => {
    const verificationCode = VerificationCode.tryParse(code);
    if (!verificationCode) {
      setErrorText(texts.codeRule);
      return;
    }
    run(async () => {
      await api.confirmEmailVerification(email, verificationCode);
      // Comes before the message and the closing, so the account is already reloaded when the page
      // behind shows again. If confirming or reloading fails, the page stays open and the success
      // message doesn't appear.
      await reloadAccount(providers);
      showAppSnackBar(texts.emailIsConfirmed);
      onClose();
    });
  };
  // The resend link stays visible during the wait. At 30 seconds left it shows the countdown and a
  // press does nothing; from 0 on it sends.
  return (
    <StepScaffold
      title={texts.confirmEmail}
      message={texts.confirmEmailMessage(email)}
      onBack={onClose}
    >
      {isSent ? (
        <Form>
          <OrvyTextField
            fieldKey="confirmation:code"
            label={texts.code}
            value={code}
            onChanged={setCode}
            inputMode="numeric"
            autoComplete="one-time-code"
            enterKeyHint="go"
            autofocus
            onSubmitted={confirm}
          />
          <FormError text={errorText} />
          <SubmitButton text={texts.confirm} isBusy={isBusy} onSubmit={confirm} />
          <FormLinks>
            <PillButton
              focusId="confirmation:again"
              text={waitS > 0 ? texts.sendAgainIn(waitS) : texts.sendAgain}
              onSelect={() => waitS === 0 && send()}
            />
          </FormLinks>
        </Form>
      ) : (
        <Form>
          <FormError text={errorText} />
          <SubmitButton text={texts.sendCode} isBusy={isBusy} autofocus onSubmit={send} />
        </Form>
      )}
    </StepScaffold>
  );
}
