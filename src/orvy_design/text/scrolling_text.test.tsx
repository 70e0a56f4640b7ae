/*
 * Checks in a browser that the down arrow leaves a text scrolled to its end for the button below,
 * even when zoom and fractional heights put scroll positions between whole pixels.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { FilledButton } from '../controls/button.tsx';
import { onPage } from '../testing/on_page.tsx';
import { ScrollingText } from './scrolling_text.tsx';

const { render } = testRoot();

test('from the end of a text a remote goes on where sizes are no whole pixels', async () => {
  const text = (
    <div style={{ zoom: 1.5 }}>
      <div style={{ display: 'grid', gridTemplateRows: '100%', height: 300.4 }}>
        <ScrollingText id="text">
          <div style={{ height: 900.5 }} />
        </ScrollingText>
      </div>
      <FilledButton onPressed={() => undefined}>Close</FilledButton>
    </div>
  );
  render(onPage(text, { surface: 'tv' }));
  const box = document.querySelector<HTMLElement>('#text')!;
  // The box gets its tab index only after it was measured as too low for its content.
  await expect.poll(() => box.tabIndex).toBe(0);
  box.focus();
  // Further than the roughly 600 pixels there are to scroll, so the browser stops at the end.
  box.scrollTo({ top: 1000 });
  await userEvent.keyboard('{ArrowDown}');
  await expect.element(page.getByRole('button', { name: 'Close' })).toHaveFocus();
});
