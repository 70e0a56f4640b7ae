import { signedInSessionProvider } from '../../core/session/account_session.ts';
import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import { untilFirstPicture } from '../../platform/frames/until_first_picture.ts';
import { asyncProvider, family, type Ref } from '../../platform/providers/providers.ts';
import type { startupTasks } from './startup_tasks.ts';

/** Keeps the tasks of one phase running as long as somebody listens. Their code comes after the first page. */
export const runningTasksProvider = family((phase: keyof typeof startupTasks) =>
  asyncProvider(
    async (ref) => {
      if (isStarting()) await Promise.race([untilFirstPage(), untilSignedIn(ref)]);
      await new Promise<void>((resolve) => void afterNextFrame(resolve));
      const { startupTasks } = await import('./startup_tasks.ts');
      for (const task of startupTasks[phase]) ref.listen(task, () => undefined);
    },
    { auto: true },
  ),
);

/** Whether the mark of `index.html` still stands where the first page will be. */
function isStarting(): boolean {
  return typeof document !== 'undefined' && document.getElementById('start') !== null;
}

async function untilFirstPage(): Promise<void> {
  await new Promise<void>((resolve) => {
    const observer = new MutationObserver(() => {
      if (isStarting()) return;
      observer.disconnect();
      resolve();
    });
    observer.observe(document.body, { childList: true });
  });
  await untilFirstPicture();
}

/** The first page of an account waits for a sync, and the tasks must hear what that changes. */
function untilSignedIn(ref: Ref): Promise<void> {
  return new Promise((resolve) => {
    ref.listen(signedInSessionProvider, ({ value }) => value && resolve(), { immediate: true });
  });
}
