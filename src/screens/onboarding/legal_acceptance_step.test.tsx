/*
 * Checks in English and French that accepting and both documents are within reach on a viewport of
 * 360 by 640. A ratio of 1 asks for the whole button to be in view, not just an edge of it.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { testRoot } from '../../platform/testing/test_root.ts';
import { LegalAcceptanceStep } from './legal_acceptance_step.tsx';

const { render } = testRoot();

test.each(['en', 'fr'] as const)(
  'a small phone shows the first page without scrolling: %s',
  async (language) => {
    await page.viewport(360, 640);
    // The size would stay for later tests, so it is put back even when an assertion fails.
    onTestFinished(() => page.viewport(960, 540));
    const view = <LegalAcceptanceStep surface="mobile" onAccept={async () => undefined} />;
    render(onPage(view, { surface: 'mobile', language }));
    for (const name of [/^Accept/, /^(Terms|Conditions)/, /^(Privacy|Confidentialité)/]) {
      await expect.element(page.getByRole('button', { name })).toBeInViewport({ ratio: 1 });
    }
  },
);
