/*
 * Splits a new password into a hook that holds and checks what was typed and a component that
 * draws the two fields. The form passes `fields` from useNewPassword to NewPasswordFields and
 * calls `read` when it is submitted. Errors go out through the form's own setErrorText.
 */
import { useState } from 'react';
import { Password } from '../../account/auth/credentials.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { OrvyTextField } from '../../orvy_design/text_field/orvy_text_field.tsx';

interface TypedPassword {
  readonly password: string;
  readonly repeated: string;
}

/** A new password, typed twice. `read` answers none for one that can't be used, and says why. */
export function useNewPassword(setErrorText: (text: string) => void) {
  const { account: texts } = useTexts();
  const [typed, setTyped] = useState<TypedPassword>({ password: '', repeated: '' });
  // Checks what the last render held and changes no field, so both entries stay for another try.
  const read = (): Password | undefined => {
    const password = Password.tryParse(typed.password);
    if (password && typed.password === typed.repeated) return password;
    // A password that can't be parsed is reported before a difference: two unlike entries get
    // passwordsDiffer only once the first one parses.
    setErrorText(password ? texts.passwordsDiffer : texts.passwordTooShort);
    return undefined;
  };
  return { fields: { typed, onTyped: setTyped }, read };
}

interface NewPasswordFieldsProps {
  readonly typed: TypedPassword;
  readonly onTyped: (typed: TypedPassword) => void;
  readonly onSubmitted: () => void;
}

/**
 * Each change hands back the whole pair, with the other entry copied from the props.
 */
export function NewPasswordFields({ typed, onTyped, onSubmitted }: NewPasswordFieldsProps) {
  const { account: texts } = useTexts();
  return (
    <>
      <OrvyTextField
        fieldKey="new-password:first"
        label={texts.newPassword}
        value={typed.password}
        onChanged={(password) => onTyped({ ...typed, password })}
        obscureText
        autoComplete="new-password"
      />
      <OrvyTextField
        fieldKey="new-password:repeated"
        label={texts.repeatPassword}
        value={typed.repeated}
        onChanged={(repeated) => onTyped({ ...typed, repeated })}
        obscureText
        autoComplete="new-password"
        enterKeyHint="go"
        onSubmitted={onSubmitted}
      />
    </>
  );
}
