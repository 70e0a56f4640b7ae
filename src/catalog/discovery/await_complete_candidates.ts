import { timerProvider } from '../../core/environment/timer.ts';
import type { AsyncProvider, AsyncValue, Reader } from '../../platform/providers/providers.ts';
import { haveAllAnswered, type TitleStreamCandidates } from './title_stream_candidates.ts';

/** Waits until all sources that can have answered, or for the limit: then it is what was found by then, if anything. */
export async function awaitCompleteCandidates(
  providers: Reader,
  candidates: AsyncProvider<TitleStreamCandidates>,
  limitMs: number,
): Promise<TitleStreamCandidates | undefined> {
  let last: TitleStreamCandidates | undefined;
  let cancel = (): void => undefined;
  let stop = (): void => undefined;
  await new Promise<void>((resolve) => {
    cancel = providers.read(timerProvider)(limitMs, resolve);
    const hear = ({ isLoading, hasError, value }: AsyncValue<TitleStreamCandidates>): void => {
      // While it is searched anew the value is still that of the search before.
      if (isLoading) return;
      if (!hasError) last = value;
      if (hasError || (value && haveAllAnswered(value))) resolve();
    };
    stop = providers.listen(candidates, hear, { immediate: true });
  });
  cancel();
  stop();
  return last;
}
