/*
 * Drives the question with the keyboard alone, as on a television, and checks that the action runs
 * for just one of three answers.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { useTexts } from '../../core/texts/use_texts.ts';
import { FilledButton } from '../../orvy_design/controls/button.tsx';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { confirmClearProgress } from './confirm_clear_progress.ts';

const { render } = testRoot();

function Title({ clear }: { clear: () => void }) {
  const router = useRouter();
  const texts = useTexts();
  const ask = () => void confirmClearProgress(router, texts, clear);
  return <FilledButton autoFocus onPressed={ask} />;
}

test('progress is cleared only by who says so', async () => {
  const clear = vi.fn<() => void>();
  render(onPage(<Title clear={clear} />, { surface: 'tv', language: 'fr' }));
  const question = page.getByRole('alertdialog', { name: 'Effacer la progression ?' });
  // Enter at once and Escape both leave progress alone, so the focus can't begin on the confirming
  // button; moving right first reaches it. Each round opens the question anew with Enter, which
  // works only if the focus has come back to the button behind it.
  for (const answer of ['{Enter}', '{Escape}', '{ArrowRight}{Enter}']) {
    await userEvent.keyboard('{Enter}');
    await expect.element(question).toBeVisible();
    expect(clear).not.toHaveBeenCalled();
    await userEvent.keyboard(answer);
    await expect.element(question).not.toBeInTheDocument();
  }
  expect(clear).toHaveBeenCalledOnce();
});
