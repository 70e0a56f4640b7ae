import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { SimklApi, SimklSyncPreview } from '../../../account/simkl/simkl_api.ts';
import { OrvyApiException } from '../../../core/backend/orvy_api_exception.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { SimklOnboardingSheet } from './simkl_onboarding_sheet.tsx';

const { render } = testRoot();

const DONE = 'Your Orvy watch history will be automatically sent to Simkl.';
/**
 * The shared end of both failure messages. It does not contain the Later given to the exception
 * below, so that word is not what the sheet shows.
 */
const FAILED = 'failed: Too many attempts. Try again in a moment.';

function open(preview: SimklSyncPreview | undefined) {
  const refused = new OrvyApiException('RATE_LIMITED', 'Later');
  // Export and import each refuse their first call and return 1 from the second on. An undefined
  // preview makes syncPreview itself reject.
  const api = {
    syncPreview: async () => preview ?? Promise.reject(refused),
    exportHistory: vi.fn(async () => 1).mockRejectedValueOnce(refused),
    importHistory: vi.fn(async () => 1).mockRejectedValueOnce(refused),
  };
  const onClose = vi.fn();
  const sheet = (
    <SimklOnboardingSheet api={api as Partial<SimklApi> as SimklApi} onClose={onClose} />
  );
  render(onPage(sheet, { surface: 'tv' }));
  return { onClose };
}
const reads = (text: string | RegExp) => expect.element(page.getByText(text)).toBeVisible();
const press = (name: string) => userEvent.click(page.getByRole('button', { name }));

test('what was watched goes out and comes in, and a failure can be tried again or left', async () => {
  const { onClose } = open({ orvyCompleted: 12, simklCompleted: 1 });
  await reads(/^12 items watched in Orvy/);
  await press('Export');
  await reads(`Export ${FAILED}`);
  await press('Export');
  await reads(/^1 entry found on your Simkl account/);
  // The query does not wait, so it comes after the import text has appeared; it proves that the
  // export failure does not linger into the next step.
  expect(page.getByRole('alert').query()).toBeNull();
  await press('Import');
  await reads(`Import ${FAILED}`);
  await press('Skip');
  await reads(DONE);
  // Skipping after a failure still reaches the end, but the failed import stays readable there.
  await reads(`Import ${FAILED}`);
  await press('Done');
  expect(onClose).toHaveBeenCalled();
});

// With 0 items here and 5 on Simkl the sheet starts at the import; with 0 on both sides, or no
// preview at all, it goes straight to the closing message.
test.each([
  [{ orvyCompleted: 0, simklCompleted: 5 }, /^5 entries found/],
  [{ orvyCompleted: 0, simklCompleted: 0 }, DONE],
  [undefined, DONE],
])('a preview of %j begins where there is something to do', async (preview, text) => {
  open(preview);
  await reads(text);
});
