/*
 * Holds the state that source forms share: whether one is busy or incomplete, and what went wrong
 * last. `submit` checks the needed texts and completes the address, and only then starts the
 * caller's work through `run`.
 */
import { useState } from 'react';
import { describeErrorMessage } from '../../../core/errors/describe_error.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useIsShown } from '../../../orvy_design/pages/use_is_shown.ts';
import { enteredAddress } from '../../../platform/address/entered_address.ts';

/** What nobody can do without, as it was typed. */
export interface NeededTexts {
  readonly address: string;
  readonly usualScheme: 'http' | 'https';
  readonly others?: readonly string[];
}

/**
 * Put into words only while rendering, so the message follows the texts in use.
 */
type Problem = 'invalidUrl' | { readonly error: unknown };

/** What all forms for sources do alike: check what was typed, be busy, and say what went wrong. */
export function useSourceForm() {
  const texts = useTexts();
  const isShown = useIsShown();
  const [isBusy, setIsBusy] = useState(false);
  /** Fields that were left empty say so. */
  const [isIncomplete, setIsIncomplete] = useState(false);
  const [problem, setProblem] = useState<Problem>();

  const run = async (work: () => Promise<void>): Promise<void> => {
    if (isBusy) return;
    setIsBusy(true);
    try {
      await work();
    } catch (error) {
      setProblem({ error });
    } finally {
      // Runs after a failure too, so that the form can be submitted again.
      setIsBusy(false);
    }
  };
  const submit = (needed: NeededTexts, work: (address: string) => Promise<void>): void => {
    const { address, usualScheme, others = [] } = needed;
    // Spaces alone count as empty.
    const isEmpty = [address, ...others].some((text) => text.trim() === '');
    setIsIncomplete(isEmpty);
    const entered = enteredAddress(address, usualScheme);
    // Empty fields speak for themselves, so they suppress the message about the address. A valid
    // attempt clears the last error.
    setProblem(isEmpty || entered !== undefined ? undefined : 'invalidUrl');
    // `run` catches what the work throws, so its promise needs no handling here.
    if (!isEmpty && entered !== undefined) void run(() => work(entered));
  };
  return { isBusy, isIncomplete, errorText: problem && textOf(problem), isShown, submit };

  function textOf(what: Problem): string {
    return what === 'invalidUrl'
      ? texts.sourcePages.invalidUrl
      : describeErrorMessage(texts, what.error);
  }
}
