import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { TvSession } from '../session/tv_session.ts';
import { HeldChannel } from './session_layers.tsx';

const { render } = testRoot();

test('the keys that change channels lead past one that is held since it failed', async () => {
  const onZap = vi.fn<(direction: 1 | -1) => void>();
  const session = {
    order: { request: { isLive: true }, words: { retry: 'Retry' } },
  } as unknown as TvSession;
  const ignore = () => undefined;
  const card = (
    <HeldChannel {...{ session, onZap }} onRetry={ignore} onChannels={ignore} onNumber={ignore} />
  );
  render(onPage(card, { surface: 'tv' }));
  await expect.element(page.getByRole('button', { name: 'Retry' })).toHaveFocus();
  for (const key of ['ChannelUp', 'ChannelDown']) {
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  }
  expect(onZap.mock.calls).toEqual([[1], [-1]]);
});
