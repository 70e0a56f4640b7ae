import { expect, it } from 'vitest';
import { userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { TvFocusScope } from '../../tv_focus/scope/tv_focus_scope.tsx';
import { SearchResultCard } from './search_result_card.tsx';
import { TitledCardRail } from './titled_card_rail.tsx';

const { host, render } = testRoot();

it('builds a long row as far as the focus may soon come', async () => {
  const cards = Array.from({ length: 200 }, (_, index) => (
    <div key={index} style={{ width: 170 }}>
      <SearchResultCard
        title={`${index}`}
        label={`${index}`}
        autofocus={index === 0}
        placeholder={<i />}
      />
    </div>
  ));
  render(
    <TvFocusScope isTv>
      <TitledCardRail title="Films" rowHeight={300} cards={cards} />
    </TvFocusScope>,
  );
  const focused = () => (document.activeElement as HTMLElement).dataset['focusId'];
  await expect.poll(focused).toBe('0');
  const built = () => host.querySelectorAll('[data-focus-id]').length;
  expect(built()).toBeLessThan(60);
  for (const place of [12, 24, 36, 48]) {
    await expect.poll(built).toBeGreaterThan(place);
    await userEvent.keyboard('{ArrowRight>12/}');
    expect(focused()).toBe(`${place}`);
  }
});
