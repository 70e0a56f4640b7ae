/*
 * Shows tabs one after another through a helper and checks where each opens. Another memory key
 * mounts a new scroller, while the same key with another content height swaps only the content, as
 * when a page finishes loading.
 */
import { expect, it } from 'vitest';
import { nextFrame } from '../../platform/testing/next_frame.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { clearSavedScrollOffsets } from './saved_scroll_offsets.ts';
import { ScrollOffsetMemory } from './scroll_offset_memory.tsx';

const { host, render } = testRoot();

const page = () => host.querySelector('#scroller')!;

function showTab(memoryKey: string, contentHeight = 2000): void {
  render(
    <ScrollOffsetMemory memoryKey={memoryKey}>
      {(scroller) => (
        <div ref={scroller} id="scroller" style={{ height: 100, overflowY: 'auto' }}>
          <div key={contentHeight} style={{ height: contentHeight }} />
        </div>
      )}
    </ScrollOffsetMemory>,
  );
}

async function scrollTo(offset: number): Promise<void> {
  page().scrollTop = offset;
  // The offset is saved by a scroll event, which the browser sends only with a later frame.
  await nextFrame();
  await nextFrame();
}

it('scrolls a page that comes back to where it was, until it is told to forget', async () => {
  showTab('tab:home');
  await scrollTo(800);
  showTab('tab:settings');
  expect(page().scrollTop).toBe(0);
  showTab('tab:home');
  expect(page().scrollTop).toBe(800);
  clearSavedScrollOffsets();
  showTab('tab:settings');
  showTab('tab:home');
  expect(page().scrollTop).toBe(0);
});

it('waits for a page that is short at first, unless somebody has begun to use it', async () => {
  showTab('tab:home');
  await scrollTo(800);
  const comeBackToLoadingPage = async () => {
    showTab('tab:settings');
    showTab('tab:home', 400);
    await nextFrame();
    await nextFrame();
    // In a view of 100 px, 400 px of content scroll to 300 at most. That isn't saved, so the
    // second return still aims for 800.
    expect(page().scrollTop).toBe(300);
  };
  await comeBackToLoadingPage();
  await comeBackToLoadingPage();
  showTab('tab:home');
  await expect.poll(() => page().scrollTop).toBe(800);

  await comeBackToLoadingPage();
  // The wheel ends the wait for 800, so taller content leaves the page where the person puts it.
  page().dispatchEvent(new WheelEvent('wheel'));
  showTab('tab:home');
  await scrollTo(310);
  expect(page().scrollTop).toBe(310);
});
