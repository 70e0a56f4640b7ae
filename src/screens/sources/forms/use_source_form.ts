import { useState } from 'react';
import { describeErrorMessage } from '../../../core/errors/describe_error.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useIsShown } from '../../../orvy_design/pages/use_is_shown.ts';
import { isHttpUrl } from '../../../platform/address/is_http_url.ts';

/** Gets nothing for a source that works, else the id of the one that doesn't. */
export type SourceFormCompletion = (unhealthySourceId?: string) => void;

type Problem = 'invalidUrl' | { readonly error: unknown };

/** What all forms for sources do alike: check the address, be busy, and say what went wrong. */
export function useSourceForm() {
  const texts = useTexts();
  const isShown = useIsShown();
  const [isBusy, setIsBusy] = useState(false);
  const [problem, setProblem] = useState<Problem>();

  const run = async (work: () => Promise<void>): Promise<void> => {
    if (isBusy) return;
    setIsBusy(true);
    setProblem(undefined);
    try {
      await work();
    } catch (error) {
      setProblem({ error });
    } finally {
      setIsBusy(false);
    }
  };
  const submit = (url: string, work: () => Promise<void>): void => {
    if (isHttpUrl(url)) void run(work);
    else setProblem('invalidUrl');
  };
  return { isBusy, errorText: problem && textOf(problem), isShown, submit };

  function textOf(what: Problem): string {
    return what === 'invalidUrl'
      ? texts.sourcePages.invalidUrl
      : describeErrorMessage(texts, what.error);
  }
}
