/*
 * Runs the dialogs in a real browser, on pages drawn for a TV, a phone or a desktop. Most tests
 * open a dialog with the Enter key from a button that has the focus, then watch where the focus
 * goes, what is in sight and which answer comes back. Opening, closing and moving the focus take
 * time, so those checks poll, and keys for a dialog are sent after its first focus has been seen.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { FilledButton } from '../controls/button.tsx';
import { onPage } from '../testing/on_page.tsx';
import { ConfirmDialog, type ConfirmDialogProps } from './confirm_dialog.tsx';
import { askToConfirm, showDialog } from './show_dialog.tsx';

const { render } = testRoot();

/**
 * Elements are told apart by their text, so a focused button reads as its label and the scrolling
 * text as its whole message.
 */
const focused = () => document.activeElement?.textContent;
const isOpen = () => document.querySelector('[role="alertdialog"]') !== null;
const question = { title: 'Delete Kids?', confirmLabel: 'Delete' };

interface ProfilesProps {
  readonly focusConfirm: boolean;
  readonly onAnswer: (answer: boolean) => void;
}

/**
 * Two buttons, with the opener second: if the focus went back to the start of the page, it would
 * show as "Anna".
 */
function Profiles({ focusConfirm, onAnswer }: ProfilesProps) {
  const router = useRouter();
  const ask = async () => onAnswer(await askToConfirm(router, { ...question, focusConfirm }));
  return (
    <>
      <FilledButton>Anna</FilledButton>
      <FilledButton autoFocus onPressed={() => void ask()}>
        Kids
      </FilledButton>
    </>
  );
}

// Surface, keys, label that has the focus first, answer. Cancel comes from the app's French texts,
// while "Delete" is passed in by the question and stays as it is.
test.each<[AppSurface, string, string, boolean]>([
  ['tv', '{Enter}', 'Annuler', false],
  ['tv', '{ArrowRight}{Enter}', 'Annuler', true],
  ['tv', '{Escape}', 'Annuler', false],
  ['desktop', '{Enter}', 'Delete', true],
  ['desktop', '{Escape}', 'Delete', false],
])('on %s, %s answers and gives the focus back', async (surface, keys, first, answer) => {
  const onAnswer = vi.fn<(answer: boolean) => void>();
  // On the TV neither focus prop is given, so the default that favours Cancel is what gets tested.
  const focusConfirm = surface === 'desktop';
  render(onPage(<Profiles {...{ focusConfirm, onAnswer }} />, { surface, language: 'fr' }));
  // Held for long: whatever opens must not be pressed by it.
  await userEvent.keyboard('{Enter>5/}');
  await expect.poll(focused).toBe(first);
  await userEvent.keyboard(keys);
  // One call exactly: the held Enter must not have answered, nor may closing answer a second time.
  await expect.poll(() => onAnswer.mock.calls).toEqual([[answer]]);
  await expect.poll(focused).toBe('Kids');
  await expect.poll(isOpen).toBe(false);
});

test('screen readers tell the whole question', async () => {
  const texts = { message: 'Its favourites go too.', detail: 'On all devices.' };
  render(onPage(<ConfirmDialog {...question} {...texts} />, { surface: 'tv' }));
  const dialog = page.getByRole('alertdialog', { name: 'Delete Kids?' });
  // The message and the detail are two paragraphs, which the computed description joins with a
  // space.
  await expect.element(dialog).toHaveAccessibleDescription(`${texts.message} ${texts.detail}`);
});

/** Asks when it is pressed, and has the focus to begin with. */
function Opener(more: Partial<ConfirmDialogProps>) {
  const router = useRouter();
  // What is passed in `more` comes last and so replaces parts of the usual question.
  const ask = () => askToConfirm(router, { ...question, ...more });
  return <FilledButton autoFocus onPressed={() => void ask()} />;
}

const message = Array.from({ length: 60 }, (_, line) => `Line ${line}`).join('\n');

test.each<AppSurface>(['tv', 'mobile', 'desktop'])(
  'on %s a long text begins at its start, with the title and the answers in sight',
  async (surface) => {
    render(onPage(<Opener message={message} focusConfirm />, { surface }));
    await userEvent.keyboard('{Enter}');
    await expect.poll(focused).toBe('Delete');
    // Exact, since "Delete" is also part of the title "Delete Kids?".
    for (const text of [question.title, 'Cancel', 'Delete']) {
      await expect.element(page.getByText(text, { exact: true })).toBeInViewport({ ratio: 1 });
    }
    // Matches part of a text, so this finds the one paragraph with all the lines. The closest
    // element with an id is then the scrolling text around it.
    const lines = page.getByText('Line 0').element();
    expect(lines.closest('[id]')!.scrollTop).toBe(0);
    // The dialog itself must not have scrolled either, or its title could be out of sight.
    expect(lines.closest('[role="alertdialog"]')!.scrollTop).toBe(0);
  },
);

test('in a very low window, too, what is asked can be read', async () => {
  await page.viewport(568, 200);
  // The window is shared with the tests that follow, so its size is put back even when this one
  // fails.
  onTestFinished(() => page.viewport(960, 540));
  render(onPage(<Opener message="Her list goes." />, { surface: 'mobile' }));
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText('Her list goes.')).toBeInViewport({ ratio: 1 });
});

test('a remote scrolls through a long text', async () => {
  render(onPage(<Opener message={message} />, { surface: 'tv' }));
  await userEvent.keyboard('{Enter}');
  await expect.poll(focused).toBe('Cancel');
  await userEvent.keyboard('{ArrowUp}');
  // Up from the buttons leads into the text, which takes the focus itself so that the arrows can
  // scroll it.
  await expect.poll(focused).toBe(message);
  expect(document.activeElement!.scrollTop).toBe(0);
  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(() => document.activeElement!.scrollTop).toBeGreaterThan(0);
  expect(focused()).toBe(message);
  // Far beyond the end; the browser stops at the last possible position. From there, another press
  // down has nothing left to scroll and leaves the text for a button.
  document.activeElement!.scrollTop = 10_000;
  await userEvent.keyboard('{ArrowDown}');
  expect(['Cancel', 'Delete']).toContain(focused());
});

test('while busy, neither button reacts and the focus stays', async () => {
  const press = vi.fn<() => void>();
  // Uses `showDialog` directly, because `askToConfirm` doesn't accept `isBusy` or callbacks.
  const SlowOpener = () => {
    const router = useRouter();
    const dialog = <ConfirmDialog {...question} isBusy onConfirm={press} onCancel={press} />;
    return <FilledButton autoFocus onPressed={() => void showDialog(router, () => dialog)} />;
  };
  render(onPage(<SlowOpener />, { surface: 'tv' }));
  await userEvent.keyboard('{Enter}');
  await expect.poll(focused).toBe('Cancel');
  // Enter on Cancel, a step to the right, Enter on Delete: both buttons share `press`, so a
  // reaction of either would be noticed.
  await userEvent.keyboard('{Enter}{ArrowRight}{Enter}');
  expect(focused()).toBe('Delete');
  expect(document.activeElement?.querySelector('[role="progressbar"]')).not.toBeNull();
  expect(press).not.toHaveBeenCalled();
});
