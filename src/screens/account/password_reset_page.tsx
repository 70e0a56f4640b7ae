/*
 * Leads through a password reset in three steps: asking for the address, telling that a mail was
 * sent, and taking the code with a new password. PasswordResetPage holds the step and the address,
 * so both outlast the change from one form to the next. useMail requests the code for the first
 * step and for the resend link, and NewPasswordForm trades the code for the new password. Success
 * closes the page with the address, and backing out of the first step closes it with none.
 */
import { useState } from 'react';
import { EmailAddress, VerificationCode } from '../../account/auth/credentials.ts';
import { credentialsApiProvider } from '../../account/auth/credentials_api.ts';
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { Form, FormError, FormLinks, SubmitButton } from '../../orvy_design/pages/form_parts.tsx';
import { PillButton } from '../../orvy_design/pages/pill_button.tsx';
import { StepScaffold } from '../../orvy_design/pages/step_scaffold.tsx';
import { showWholePage } from '../../orvy_design/pages/whole_page.tsx';
import { OrvyTextField } from '../../orvy_design/text_field/orvy_text_field.tsx';
import type { Router } from '../../platform/navigator/router.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { NewPasswordFields, useNewPassword } from './new_password_fields.tsx';
import { useFormAction } from './use_form_action.ts';
import { useResendCooldown } from './use_resend_cooldown.ts';

/**
 * Back walks the same way in reverse: code, sent, request, and then out of the page.
 */
export const PasswordResetStep = enumeration('PasswordResetStep', ['request', 'sent', 'code']);
export type PasswordResetStep = ValueOf<typeof PasswordResetStep>;

/** Leads to a new password by mail. Answers the address that has one now, or none. */
export function resetPassword(router: Router, email: string): Promise<string | undefined> {
  // The promise settles through close, whose argument becomes the answer.
  return showWholePage<string>(router, (close) => (
    <PasswordResetPage initialEmail={email} onClose={close} />
  ));
}

interface PasswordResetPageProps {
  readonly initialEmail: string;
  readonly onClose: (email?: string) => void;
}

function PasswordResetPage({ initialEmail, onClose }: PasswordResetPageProps) {
  const { account: texts } = useTexts();
  const [step, setStep] = useState<PasswordResetStep>('request');
  // Kept as typed. It is parsed before each request and trimmed where it is shown or answered.
  const [email, setEmail] = useState(initialEmail);
  // Called above the early returns, because hooks must run in the same order on each render. It
  // also lets the wait for another mail carry on when the step changes.
  const mail = useMail(email);
  if (step === 'request') {
    return (
      <StepScaffold title={texts.resetTitle} message={texts.resetMessage} onBack={() => onClose()}>
        <Form>
          <OrvyTextField
            fieldKey="reset:email"
            label={texts.email}
            value={email}
            onChanged={setEmail}
            inputMode="email"
            autoComplete="username"
            autoCapitalize="none"
            enterKeyHint="send"
            autofocus
            onSubmitted={() => mail.send(() => setStep('sent'))}
          />
          <FormError text={mail.errorText} />
          <SubmitButton
            text={texts.sendCode}
            isBusy={mail.isBusy}
            onSubmit={() => mail.send(() => setStep('sent'))}
          />
        </Form>
      </StepScaffold>
    );
  }
  // Shared by the last two steps. With 12 seconds left it shows the countdown and a press does
  // nothing; at 0 it sends again. It passes no callback, so the step stays as it is.
  const resendLink = (
    <PillButton
      focusId="reset:again"
      text={mail.waitS > 0 ? texts.sendAgainIn(mail.waitS) : texts.sendAgain}
      onSelect={() => mail.waitS === 0 && mail.send()}
    />
  );
  if (step === 'sent') {
    return (
      <StepScaffold
        title={texts.sentTitle}
        message={texts.sentMessage(email.trim())}
        onBack={() => setStep('request')}
      >
        <SubmitButton text={texts.haveCode} autofocus onSubmit={() => setStep('code')} />
        <FormError text={mail.errorText} />
        <FormLinks>{resendLink}</FormLinks>
      </StepScaffold>
    );
  }
  // Two error lines can show here: the form has its own for the code and password, and the one
  // below it belongs to sending the mail again.
  return (
    <StepScaffold title={texts.resetTitle} onBack={() => setStep('sent')}>
      <NewPasswordForm email={email} onChanged={() => onClose(email.trim())} />
      <FormError text={mail.errorText} />
      <FormLinks>{resendLink}</FormLinks>
    </StepScaffold>
  );
}

/** Has the code mailed, and mailed again after a while. */
function useMail(email: string) {
  const { account: texts } = useTexts();
  const providers = useProviders();
  // run and setErrorText stay inside this hook; what remains, such as isBusy and errorText, is
  // passed on to the page.
  const { run, setErrorText, ...action } = useFormAction('code');
  const { waitS, startResendCooldown } = useResendCooldown();
  const send = (onSent?: () => void) => {
    const address = EmailAddress.tryParse(email);
    // An address that doesn't parse stops here, before any request and without calling onSent.
    if (!address) {
      setErrorText(texts.enterEmail);
      return;
    }
    // The order matters: a rejected request leaves this function at the await, so neither the
    // cooldown starts nor the step moves on for a mail that wasn't requested.
    run(async () => {
      await providers.read(credentialsApiProvider).requestPasswordReset(address);
      startResendCooldown();
      onSent?.();
    });
  };
  return { ...action, waitS, send };
}

function NewPasswordForm({ email, onChanged }: { email: string; onChanged: () => void }) {
  const { account: texts } = useTexts();
  const providers = useProviders();
  // A separate action from the one in useMail, so sending a mail again doesn't make this submit
  // button busy.
  const { run, isBusy, errorText, setErrorText } = useFormAction('code');
  const [code, setCode] = useState('');
  const password = useNewPassword(setErrorText);
  // Runs for the button and for Enter in the repeated password. Checks go from address to code to
  // password and stop at the first failure, so one message shows at a time.
  const submit = () => {
    const address = EmailAddress.tryParse(email);
    const verificationCode = VerificationCode.tryParse(code);
    if (!address) setErrorText(texts.enterEmail);
    else if (!verificationCode) setErrorText(texts.codeRule);
    else {
      // Read last, since it writes an error text itself: called earlier, it could replace the
      // message about the code. When it answers none, the reason is already on the form.
      const newPassword = password.read();
      if (!newPassword) return;
      run(async () => {
        const request = { email: address, code: verificationCode, newPassword };
        await providers.read(credentialsApiProvider).resetPassword(request);
        // Reached only after the reset went through; this closes the whole page with the trimmed
        // address.
        onChanged();
      });
    }
  };
  return (
    <Form>
      <OrvyTextField
        fieldKey="reset:code"
        label={texts.code}
        value={code}
        onChanged={setCode}
        inputMode="numeric"
        autoComplete="one-time-code"
        autofocus
      />
      <NewPasswordFields {...password.fields} onSubmitted={submit} />
      <FormError text={errorText} />
      <SubmitButton text={texts.changePassword} isBusy={isBusy} onSubmit={submit} />
    </Form>
  );
}
