/*
 * Shows the form for signing in or registering and sends it. AccountForm holds the typed text, and
 * useSubmission checks it, keeps a fault for each field and passes the request to useFormAction,
 * which supplies the busy state and the error of the whole form. The mode picks the words, the
 * password check and the session method. A finished password reset returns to this same form.
 */
import { useState } from 'react';
import { accountSessionProvider } from '../../account/auth/account_session.ts';
import { EmailAddress, Password } from '../../account/auth/credentials.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useAppSnackBar } from '../../orvy_design/notices/use_app_snack_bar.ts';
import { Form, FormError, FormLinks, SubmitButton } from '../../orvy_design/pages/form_parts.tsx';
import { PillButton } from '../../orvy_design/pages/pill_button.tsx';
import { OrvyTextField } from '../../orvy_design/text_field/orvy_text_field.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { ElementFocusNode } from '../../tv_focus/elements/element_focus_node.ts';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import type { AccountFormMode } from './account_form_mode.ts';
import { LegalSentence } from './legal_sentence.tsx';
import { resetPassword } from './password_reset_page.tsx';
import { TvAuthPrimaryButton } from './tv_auth_primary_button.tsx';
import { useFormAction } from './use_form_action.ts';

interface AccountFormProps {
  /**
   * Owned by the caller: the form cannot change it and only asks for the other one through
   * onOtherMode.
   */
  readonly mode: AccountFormMode;
  /** Gets the address that was typed, so that nobody types it again. */
  readonly onOtherMode: (email: string) => void;
  /**
   * Only the starting value of the field; a later change does not reach a form that is already
   * mounted.
   */
  readonly initialEmail?: string;
  /** Whether the page is there for nothing else; yes by default. */
  readonly autofocus?: boolean;
}

/** Signs in or up, with an address and a password. */
export function AccountForm(props: AccountFormProps) {
  const { mode, onOtherMode, initialEmail = '', autofocus = true } = props;
  const { account: texts } = useTexts();
  const isTv = useIsTvLayout();
  const router = useRouter();
  const showAppSnackBar = useAppSnackBar();
  const [email, setEmail] = useState(initialEmail);
  const [password, setPassword] = useState('');
  // Kept in state so that it is one node for the life of the form. The password field is bound to
  // it, and both the address field and startReset move the focus through it.
  const [passwordField] = useState(() => new ElementFocusNode('account:password'));
  const { submit, isBusy, errorText, faults } = useSubmission(mode, email, password);
  const isLogin = mode === 'login';

  // Hands the typed address to the reset. If undefined comes back, the form stays as it was.
  // Otherwise the returned address replaces the typed one, the password is emptied because an old
  // one no longer fits, and the focus waits in that field for the new one.
  const startReset = async () => {
    const address = await resetPassword(router, email);
    if (address === undefined) return;
    setEmail(address);
    setPassword('');
    passwordField.focus();
    showAppSnackBar(texts.passwordChanged);
  };
  // Submitting the address only moves on to the password; submitting the password sends the form.
  // The autoComplete values tell a password manager whether to fill in a known password or suggest
  // a new one. The password rule shows only for registering, since a login takes any password that
  // is not empty.
  return (
    <Form>
      <OrvyTextField
        fieldKey="account:email"
        label={texts.email}
        value={email}
        onChanged={setEmail}
        errorText={faults.email}
        inputMode="email"
        autoComplete="username"
        autoCapitalize="none"
        enterKeyHint="next"
        autofocus={autofocus}
        onSubmitted={() => passwordField.focus()}
      />
      <OrvyTextField
        fieldKey="account:password"
        label={texts.password}
        value={password}
        onChanged={setPassword}
        errorText={faults.password}
        helperText={isLogin ? undefined : texts.passwordRule}
        obscureText
        autoComplete={isLogin ? 'current-password' : 'new-password'}
        enterKeyHint="go"
        focusNode={passwordField}
        onSubmitted={submit}
      />
      <FormError text={errorText} />
      {isTv ? (
        <TvAuthPrimaryButton mode={mode} onSelect={submit} />
      ) : (
        <SubmitButton
          text={isLogin ? texts.logIn : texts.createAccount}
          isBusy={isBusy}
          onSubmit={submit}
        />
      )}
      {!isLogin && <LegalSentence />}
      <FormLinks>
        {isLogin && (
          <PillButton
            focusId="account:forgot"
            text={texts.forgotPassword}
            onSelect={() => void startReset()}
          />
        )}
        <PillButton
          focusId="account:other-mode"
          text={isLogin ? texts.noAccountYet : texts.hasAccount}
          onSelect={() => onOtherMode(email)}
        />
      </FormLinks>
    </Form>
  );
}

/**
 * A missing entry means that the field passed the last submit. Typing does not touch the faults,
 * so they stay visible while the text is being corrected.
 */
interface Faults {
  readonly email?: string;
  readonly password?: string;
}

/**
 * Checks both fields before it stops, so an empty form shows two faults at once and not one after
 * the other. submit closes over the texts of the current render and therefore sends what the
 * fields show.
 */
function useSubmission(mode: AccountFormMode, email: string, password: string) {
  const { account: texts } = useTexts();
  const providers = useProviders();
  const { run, isBusy, errorText, setErrorText } = useFormAction('credentials');
  const [faults, setFaults] = useState<Faults>({});
  const submit = () => {
    const address = EmailAddress.tryParse(email);
    // A login needs only some text, so a password that fails the rule for new ones still reaches
    // the server. The result is a boolean or a parsed password, and only its truthiness counts.
    const isLongEnough = mode === 'login' ? password !== '' : Password.tryParse(password);
    const passwordFault = mode === 'login' ? texts.enterPassword : texts.passwordTooShort;
    // Replaces both entries together, which also clears a fault that has been mended.
    setFaults({
      email: address ? undefined : texts.enterEmail,
      password: isLongEnough ? undefined : passwordFault,
    });
    // Cleared even if the checks stop this attempt, so that the error of an earlier one does not
    // stand beside new faults.
    setErrorText(undefined);
    if (!address || !isLongEnough) return;
    // Read at the moment of sending; the form does not subscribe to the session.
    const session = providers.read(accountSessionProvider.notifier);
    // The address goes out in its parsed form, the password exactly as it was typed.
    const credentials = { email: address.value, password };
    run(() => (mode === 'login' ? session.signIn(credentials) : session.register(credentials)));
  };
  return { submit, isBusy, errorText, faults };
}
