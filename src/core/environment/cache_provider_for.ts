import type { Ref } from '../../platform/providers/providers.ts';
import { timerProvider } from './timer.ts';

/**
 * Keeps an `auto` provider for a while after its last listener left. To be called before any `await`;
 * the answer gives it up early, as when there is nothing to keep.
 */
export function cacheProviderFor(ref: Ref, durationMs: number): () => void {
  const release = ref.keepAlive();
  // The last listener may leave because the app ends: then nothing can be read any more.
  const startTimer = ref.read(timerProvider);
  let cancel = (): void => undefined;
  ref.onCancel(() => {
    cancel();
    cancel = startTimer(durationMs, release);
  });
  ref.onResume(() => cancel());
  ref.onDispose(() => cancel());
  return release;
}
