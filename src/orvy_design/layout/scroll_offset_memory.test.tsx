import { expect, it } from 'vitest';
import { nextFrame } from '../../platform/testing/next_frame.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { clearSavedScrollOffsets, ScrollOffsetMemory } from './scroll_offset_memory.tsx';

const { host, render } = testRoot();

it('scrolls a page that comes back to where it was, until it is told to forget', async () => {
  const page = () => host.querySelector('#scroller')!;
  const showTab = (memoryKey: string) =>
    render(
      <ScrollOffsetMemory memoryKey={memoryKey}>
        {(scroller) => (
          <div ref={scroller} id="scroller" style={{ height: 100, overflowY: 'auto' }}>
            <div style={{ height: 2000 }} />
          </div>
        )}
      </ScrollOffsetMemory>,
    );
  showTab('tab:home');
  page().scrollTop = 800;
  await nextFrame();
  await nextFrame();
  showTab('tab:settings');
  expect(page().scrollTop).toBe(0);
  showTab('tab:home');
  expect(page().scrollTop).toBe(800);
  clearSavedScrollOffsets();
  showTab('tab:settings');
  showTab('tab:home');
  expect(page().scrollTop).toBe(0);
});
