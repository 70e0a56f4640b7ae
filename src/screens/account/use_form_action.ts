/*
 * Runs one submission at a time and turns what it throws into errorText; a new run clears the old
 * message first.
 */
import { useRef, useState } from 'react';
import { type AuthForm, useAuthErrorMessage } from './auth_error_message.ts';

/** Sends a form, once at a time, and has words for what goes wrong. */
export function useFormAction(form: AuthForm) {
  const messageOf = useAuthErrorMessage(form);
  const [isBusy, setIsBusy] = useState(false);
  const [errorText, setErrorText] = useState<string>();
  // A ref changes at once, while isBusy waits for the next render, so a quick second press would
  // get past it.
  const isRunning = useRef(false);
  const run = async (send: () => Promise<void>): Promise<void> => {
    if (isRunning.current) return;
    isRunning.current = true;
    setIsBusy(true);
    setErrorText(undefined);
    try {
      await send();
    } catch (error) {
      setErrorText(messageOf(error));
    } finally {
      isRunning.current = false;
      setIsBusy(false);
    }
  };
  return { isBusy, errorText, setErrorText, run: (send: () => Promise<void>) => void run(send) };
}
