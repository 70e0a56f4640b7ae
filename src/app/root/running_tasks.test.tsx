/*
 * Checks when the tasks of a start begin, with one mocked task in place of the real list. The
 * element with the id "start" plays the mark of the first page: as long as it is in the document,
 * the app counts as starting. Each test then removes the mark, hides the window or signs somebody
 * in, and looks at whether the task ran.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import {
  type AccountSession,
  signedInSessionProvider,
} from '../../core/session/account_session.ts';
import { sessionOf } from '../../core/session/testing/session_of.ts';
import {
  asyncProvider,
  override,
  provider,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { nextFrame } from '../../platform/testing/next_frame.ts';
import { runningTasksProvider } from './running_tasks.ts';

/**
 * The mock below is moved above the imports, so the function it uses has to be hoisted too.
 */
const task = vi.hoisted(() => vi.fn<() => void>());

vi.mock(import('./startup_tasks.ts'), () => ({
  startupTasks: { always: [provider(task)], beforeMainApp: [], withMainApp: [] },
}));

async function passFrames(): Promise<void> {
  // Ten frames give a task that comes too early the time to show itself.
  for (let frame = 0; frame < 10; frame++) await nextFrame();
}

/** Begins with the mark that stands where the first page will be. */
function start(session?: AccountSession): { readonly showFirstPage: () => void } {
  // The mock is shared by all starts, so calls of an earlier one must not count.
  task.mockClear();
  const mark = document.createElement('div');
  mark.id = 'start';
  document.body.append(mark);
  const providers = new ProviderContainer({
    overrides: [
      override(
        signedInSessionProvider,
        asyncProvider(() => session),
      ),
    ],
  });
  onTestFinished(() => {
    mark.remove();
    providers.dispose();
  });
  providers.listen(runningTasksProvider('always'), () => undefined);
  return { showFirstPage: () => mark.remove() };
}

test('the tasks of a start come once the first page is on the screen, or the window hidden', async () => {
  const { showFirstPage } = start();
  await passFrames();
  expect(task).not.toHaveBeenCalled();
  showFirstPage();
  await passFrames();
  // The mark is gone, but the body holds nothing to paint yet, so the first picture is still
  // awaited.
  expect(task).not.toHaveBeenCalled();
  // A hidden window does not have to wait for a picture, so the tasks may begin.
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.waitFor(() => expect(task).toHaveBeenCalledOnce());
  visibility.mockRestore();

  start().showFirstPage();
  await passFrames();
  expect(task).not.toHaveBeenCalled();
  // Now there is something to paint, and the second start goes on without a hidden window.
  document.body.append('Before you start');
  await vi.waitFor(() => expect(task).toHaveBeenCalledOnce());
});

test('where somebody is signed in, they hear the sync that comes before the first page', async () => {
  // The mark stays where it is, so only the session can have let the task run.
  start(sessionOf('anna'));
  await vi.waitFor(() => expect(task).toHaveBeenCalledOnce());
});
