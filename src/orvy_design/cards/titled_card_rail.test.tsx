/*
 * Tries a long row of cards with real keys and real layout: how far it is built ahead, how it goes
 * on growing, and where the focus stays when the cards change. The helpers read the page by the
 * focus ids on its elements.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { TvFocusScope } from '../../tv_focus/scope/tv_focus_scope.tsx';
import { SearchResultCard } from './search_result_card.tsx';
import { TitledCardRail } from './titled_card_rail.tsx';

const { host, render } = testRoot();

/**
 * Counts the cards in the page, not those handed to the rail.
 */
const built = () => host.querySelectorAll('[data-focus-id]').length;
const focused = () => (document.activeElement as HTMLElement).dataset['focusId'];

/**
 * Drawing again with other titles updates the same row, since title and list key stay. The cards
 * are keyed by title, so “4” remains the same element wherever it moves.
 */
async function showRow(titles: readonly string[]): Promise<void> {
  const cards = titles.map((title) => (
    <div key={title} style={{ width: 170 }}>
      <SearchResultCard title={title} label={title} autofocus={title === '0'} placeholder={<i />} />
    </div>
  ));
  render(
    <TvFocusScope isTv>
      <TitledCardRail title="Films" rowHeight={300} cards={cards} />
    </TvFocusScope>,
  );
  // The focus comes after the drawing, and keys pressed before it would go nowhere.
  await expect.poll(focused).toBeDefined();
}

const numbers = (count: number) => Array.from({ length: count }, (_, index) => `${index}`);

it('builds a long row as far as the focus may soon come', async () => {
  await showRow(numbers(200));
  expect(built()).toBeLessThan(60);
  // More than 12 built means that index 12 exists, so twelve presses from 0 can land on it.
  // Without this wait a press could meet the end of what is built.
  for (const place of [12, 24, 36, 48]) {
    await expect.poll(built).toBeGreaterThan(place);
    await userEvent.keyboard('{ArrowRight>12/}');
    expect(focused()).toBe(`${place}`);
  }
});

it('goes on to grow when a busy browser tells at once that its end was far and has come near', async () => {
  // Both entries arrive in one call, oldest first. Only the last one tells how things are now.
  const news = [{ isIntersecting: false }, { isIntersecting: true }];
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(private readonly tell: (entries: typeof news) => void) {}
      /**
       * Answers a frame later, as a real observer does not call back from within `observe` either.
       * Each new `observe` brings the same news again, which drives the growth: 12, 24, then 36,
       * cut to 30.
       */
      observe = () => void requestAnimationFrame(() => this.tell(news));
      unobserve = () => undefined;
      disconnect = () => undefined;
    },
  );
  // Also runs when the test fails, so that no later test meets the stub.
  onTestFinished(() => void vi.unstubAllGlobals());
  await showRow(numbers(30));
  await expect.poll(built).toBe(30);
});

it('shows the focused card again when others come before it', async () => {
  await showRow(numbers(9));
  await userEvent.keyboard('{ArrowRight>4/}');
  // Three cards come before the focused one and push it to the right by at least 3 × 170 = 510 px.
  await showRow(['new', 'newer', 'newest', ...numbers(9)]);
  expect(focused()).toBe('4');
  const right = () => document.activeElement!.getBoundingClientRect().right;
  // The row scrolls after it, so its right edge has to end up inside the window.
  await expect.poll(right).toBeLessThan(innerWidth);
});
