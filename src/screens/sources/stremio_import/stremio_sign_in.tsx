/*
 * Collects the credentials for an account and passes the resulting key to the caller. The chosen
 * way decides which fields show, what counts as complete and where the key comes from. Button and
 * Enter key lead to the same sign-in function, which tracks the busy state and keeps a failure for
 * the form to show.
 */
import { useState } from 'react';
import { describeErrorMessage } from '../../../core/errors/describe_error.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ChipButton } from '../../../orvy_design/controls/chip_button.tsx';
import { OrvyTextField } from '../../../orvy_design/text_field/orvy_text_field.tsx';
import { useProviders } from '../../../platform/providers/react.tsx';
import { stremioAccountClientProvider } from '../../../sources/stremio/account/stremio_account_client.ts';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { SourceForm } from '../forms/source_form.tsx';
import styles from './stremio_import.module.css';

/** With e-mail and password, or with a key that somebody has already. */
export function StremioSignIn({ onSignedIn }: { onSignedIn: (authKey: string) => void }) {
  const texts = useTexts();
  const { stremioImport: words } = texts;
  const isTv = useIsTvLayout();
  const providers = useProviders();
  // Switching only changes the visible fields. The typed texts are held here, so they are still
  // there after switching back.
  const [way, setWay] = useState<'email' | 'key'>('email');
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [typedKey, setTypedKey] = useState('');
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState<unknown>();
  // The password isn't trimmed, since spaces may belong to it: a single space counts as a password
  // but not as an e-mail or a key.
  const isComplete =
    way === 'key' ? typedKey.trim() !== '' : email.trim() !== '' && password !== '';

  const signIn = async (): Promise<void> => {
    // Enter in a text field calls this directly, past the form's `onSubmit`, so a second or an
    // incomplete attempt has to be stopped here too.
    if (isBusy || !isComplete) return;
    setIsBusy(true);
    setError(undefined);
    try {
      const client = providers.read(stremioAccountClientProvider);
      // A typed key is passed on trimmed, without a login call. Otherwise the login supplies the
      // key, and the caller hears nothing if it fails.
      onSignedIn(way === 'key' ? typedKey.trim() : await client.login(email.trim(), password));
    } catch (failure) {
      // The fields keep their text, so people can correct it and try again; the next attempt
      // clears the message first.
      setError(failure);
    } finally {
      // Runs after success and failure alike, as a form left busy would refuse each further
      // attempt.
      setIsBusy(false);
    }
  };
  const ways = [
    ['email', words.byEmail],
    ['key', words.byAuthKey],
  ] as const;
  return (
    <SourceForm
      submitLabel={words.signIn}
      isBusy={isBusy}
      errorText={error === undefined ? undefined : describeErrorMessage(texts, error)}
      onSubmit={isComplete ? () => void signIn() : undefined}
    >
      <div role="radiogroup" className={styles.ways}>
        {ways.map(([each, label]) => (
          <ChipButton
            key={each}
            focusId={`stremio-import:${each}`}
            label={label}
            isSelected={way === each}
            isTvStyle={isTv}
            onSelected={() => setWay(each)}
          />
        ))}
      </div>
      {way === 'key' ? (
        <OrvyTextField
          key="key"
          fieldKey="stremio:key"
          label={words.authKey}
          obscureText
          enterKeyHint="go"
          value={typedKey}
          onChanged={setTypedKey}
          onSubmitted={() => void signIn()}
        />
      ) : (
        <>
          <OrvyTextField
            fieldKey="stremio:email"
            label={words.email}
            inputMode="email"
            autoCapitalize="none"
            enterKeyHint="next"
            value={email}
            onChanged={setEmail}
          />
          <OrvyTextField
            fieldKey="stremio:password"
            label={texts.sourcePages.password}
            obscureText
            enterKeyHint="go"
            value={password}
            onChanged={setPassword}
            onSubmitted={() => void signIn()}
          />
        </>
      )}
    </SourceForm>
  );
}
