/*
 * Tries the rail in a real browser, since its behaviour rests on measured sizes, scroll positions
 * and focus. The tests cover turning pages, rounding at the end, starting deep in a long row, and
 * moving by keyboard.
 */
import { expect, it, onTestFinished } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { PagedRail } from './paged_rail.tsx';

const { host, render } = testRoot();

it('turns by most of its width, up to its end, where there is no next page', async () => {
  // Wider than the 1000 pixels of the rail, so that the rail gets its full width.
  await page.viewport(1100, 540);
  onTestFinished(() => page.viewport(960, 540));
  const cards = Array.from({ length: 24 }, (_, index) => (
    <div key={index} data-card style={{ width: 100 }} />
  ));
  const labels = { backLabel: 'Previous', forwardLabel: 'Next' };
  render(
    <div style={{ width: 1000 }}>
      <PagedRail title="Films" cards={cards} height={100} gap={0} inset={50} {...labels} />
    </div>,
  );
  const strip = host.querySelector('[data-card]')!.parentElement!;
  const next = page.getByRole('button', { name: 'Next' });
  const turn = async () => {
    await userEvent.hover(strip);
    await userEvent.click(next);
  };
  // 24 cards of 100 and an inset of 50 on both sides. Waiting for this makes sure the whole row is
  // built before the first turn.
  await expect.poll(() => strip.scrollWidth).toBe(2500);
  await turn();
  // 0.82 of the 1000 visible pixels.
  await expect.poll(() => strip.scrollLeft).toBe(820);
  await turn();
  // A full turn would lead to 1640, but the row ends at 2500 - 1000 = 1500.
  await expect.poll(() => strip.scrollLeft).toBe(1500);
  await expect.element(next).not.toBeInTheDocument();
});

it('has no next page at its end where sizes are no whole pixels', async () => {
  const labels = { backLabel: 'Previous', forwardLabel: 'Next' };
  const card = <div data-card style={{ width: 801.5 }} />;
  // Zoom and broken widths make the browser's rounded sizes disagree with the exact scroll
  // position by part of a pixel.
  render(
    <div style={{ width: 300.4, zoom: 1.5 }}>
      <PagedRail title="Films" cards={[card]} height={100} gap={0} inset={50} {...labels} />
    </div>,
  );
  const strip = host.querySelector('[data-card]')!.parentElement!;
  await userEvent.hover(strip);
  const next = page.getByRole('button', { name: 'Next' });
  await expect.element(next).toBeInTheDocument();
  // Beyond the end, which is near 601, so the browser stops at the last place it can reach.
  strip.scrollTo({ left: 1000 });
  await expect.element(next).not.toBeInTheDocument();
});

it('begins in the middle of a long row without building all before it', async () => {
  const cards = Array.from({ length: 1000 }, (_, index) => (
    <div key={index} data-card={index} style={{ width: 90 }} />
  ));
  const labels = { backLabel: 'Previous', forwardLabel: 'Next' };
  // Each card takes 90 + 10 pixels, so card 899 begins 89900 pixels into the row.
  const begin = { index: 899, cardWidth: 90 };
  const size = { height: 100, gap: 10, inset: 50 };
  render(<PagedRail title="Episodes" cards={cards} begin={begin} {...size} {...labels} />);
  // Gives undefined while the card is not built, which is why the places are polled.
  const placeOf = (index: number) =>
    host.querySelector(`[data-card="${index}"]`)?.getBoundingClientRect().left;
  // The inset is 50, so the first card shown stands there and the one before it 100 further left.
  await expect.poll(() => placeOf(899)).toBe(50);
  await expect.poll(() => placeOf(898)).toBe(-50);
  expect(host.querySelectorAll('[data-card]').length).toBeLessThan(200);
  // Going back to the beginning must get the cards left out before the start built as well.
  host.querySelector('[data-card]')!.parentElement!.scrollTo({ left: 0 });
  await expect.poll(() => placeOf(0)).toBe(50);
});

it('is one stop for Tab, and the arrow keys lead through it and on to the next', async () => {
  const labels = { backLabel: 'Previous', forwardLabel: 'Next' };
  const rail = (title: string) => (
    <PagedRail
      title={title}
      cards={[1, 2, 3].map((number) => (
        <button key={number} type="button" style={{ height: 60 }}>{`${title} ${number}`}</button>
      ))}
      height={100}
      gap={10}
      inset={50}
      {...labels}
    />
  );
  render([rail('Films'), rail('Series')].map((shown, index) => <div key={index}>{shown}</div>));
  // The last card has to be there before the keys are pressed, or a move could find no target.
  await expect.element(page.getByText('Series 3')).toBeInTheDocument();
  const press = async (key: string) => {
    await userEvent.keyboard(`{${key}}`);
    return document.activeElement?.textContent;
  };
  // press puts braces around each of these, so the fifth becomes a Tab with Shift held down.
  const way = ['Tab', 'ArrowRight', 'ArrowDown', 'ArrowLeft', 'Shift>}{Tab}{/Shift', 'Tab'];
  const stops: unknown[] = [];
  for (const key of way) stops.push(await press(key));
  // Down keeps the column, from Films 2 to Series 2. Shift and Tab return to Films 2, the card
  // last focused in that rail, and not to its first one.
  expect(stops).toEqual(['Films 1', 'Films 2', 'Series 2', 'Series 1', 'Films 2', 'Series 1']);
});
