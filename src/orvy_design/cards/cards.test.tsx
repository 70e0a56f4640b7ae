/*
 * Checks in a real browser how cards carry their names, the focus and the scroll position. The
 * cards under test sit in a `RowFocusGroup`, and their small buttons really open a menu or remove
 * the card, so the focus has to survive its element being hidden or taken away. The tests tell
 * where the focus is by the label of the active element.
 */
import icon from '@material-symbols/svg-400/rounded/info.svg';
import { useState } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { RowFocusGroup } from '../focus/row_focus_group.tsx';
import { showPopupMenu } from '../panels/popup_menu.tsx';
import { onPage } from '../testing/on_page.tsx';
import { CastMemberCard } from './cast_member_card.tsx';
import { ContinueCard } from './continue_card.tsx';
import { SearchResultCard } from './search_result_card.tsx';

const { render } = testRoot();

// The accessible name joins both lines with a comma, so a screen reader hears the subtitle or the
// role along with the title.
test('what can have the focus on a card says what is written below it', async () => {
  render(
    <>
      <SearchResultCard title="Grey Point" subtitle="2021" placeholder="" onSelect={() => {}} />
      <CastMemberCard name="Ada Lind" role="Vera" />
    </>,
  );
  await expect.element(page.getByRole('button', { name: 'Grey Point, 2021' })).toBeVisible();
  await expect.element(page.getByRole('group', { name: 'Ada Lind, Vera' })).toBeVisible();
});

/** Their small buttons open a menu, and clear the card. */
function Cards() {
  const router = useRouter();
  // The titles are also the keys, so they must differ. Clearing filters one out, which unmounts
  // that card along with the button just pressed.
  const [titles, setTitles] = useState(['Lamp', 'Tide', 'Quay']);
  const open = () =>
    void showPopupMenu(router, { x: 500, y: 400 }, [{ value: '', icon, text: 'Mark watched' }]);
  return (
    <RowFocusGroup>
      <div style={{ display: 'flex' }}>
        {titles.map((title) => (
          <ContinueCard
            key={title}
            title={title}
            caption=""
            isBusy={false}
            onTap={() => {}}
            onInfo={open}
            infoLabel={`Options of ${title}`}
            onClear={() => setTitles(titles.filter((each) => each !== title))}
            clearLabel={`Clear ${title}`}
          />
        ))}
      </div>
    </RowFocusGroup>
  );
}

/**
 * Gives null when the body is active, since it has no label; the last test relies on that.
 */
const focused = () => document.activeElement?.getAttribute('aria-label');

test('a keyboard never loses its place to the small buttons of a card', async () => {
  render(onPage(<Cards />, { surface: 'desktop' }));
  const options = page.getByLabelText('Options of Lamp');
  // Starts by waiting for the card itself to have the focus, so calling it again also proves that
  // the focus came back from the menu.
  const goToOptions = async () => {
    await expect.poll(focused).toBe('Lamp');
    await expect.element(options).toBeVisible();
    await userEvent.keyboard('{ArrowRight}');
    await expect.element(options).toHaveFocus();
  };
  await userEvent.keyboard('{Tab}');
  // Choosing an entry and dismissing the menu must both lead back to the card. The second round
  // checks the way back after Enter, and the call after the loop the one after Escape.
  for (const leave of ['{Enter}', '{Escape}']) {
    await goToOptions();
    await userEvent.keyboard('{Enter}');
    await expect.element(page.getByRole('menuitem')).toHaveFocus();
    await expect.element(options).not.toBeVisible();
    await userEvent.keyboard(leave);
  }
  await goToOptions();
  // One step beyond the options is the clear button. Lamp goes away with the focus inside it, and
  // the next card, Tide, has to take over.
  await userEvent.keyboard('{ArrowRight}{Enter}');
  await expect.poll(focused).toBe('Tide');
});

test('a page stays where it was scrolled to when a card far above gets the focus', async () => {
  // This query matches, so with the mock each question put to `matchMedia` is answered with yes.
  const all = matchMedia('all');
  // Also who wants little motion: then nothing scrolls later than the focus comes.
  const spy = vi.spyOn(window, 'matchMedia').mockReturnValue(all);
  onTestFinished(() => spy.mockRestore());
  const list = (
    <div data-testid="list" style={{ height: '100%', overflow: 'auto' }}>
      <Cards />
      <div style={{ height: 2000 }} />
    </div>
  );
  render(onPage(list, { surface: 'desktop' }));
  const scrolled = page.getByTestId('list').element();
  // Clicks from script, because a click by `userEvent` would first scroll the button into view and
  // spoil what is measured. It moves no focus either.
  const press = (label: string) => (page.getByLabelText(label).element() as HTMLElement).click();
  await userEvent.keyboard('{Tab}');
  await expect.poll(focused).toBe('Lamp');
  // Far enough down that the cards are out of view; a scroll towards them would change this
  // number.
  scrolled.scrollTop = 1500;

  press('Options of Tide');
  await expect.element(page.getByRole('menuitem')).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  // The focus returns to the card that had it before, not to the one whose button opened the menu.
  await expect.poll(focused).toBe('Lamp');
  expect(scrolled.scrollTop).toBe(1500);

  // As when its window comes back to the front.
  document.activeElement!.dispatchEvent(new FocusEvent('focusin', { bubbles: true }));
  // React listens to `focusin` for `onFocus`, so the event above ran the card's handler again
  // although the focus hadn't moved. That must not scroll.
  expect(scrolled.scrollTop).toBe(1500);

  press('Clear Lamp');
  await expect.poll(focused).toBe('Tide');
  expect(scrolled.scrollTop).toBe(1500);

  // A key goes on from there.
  await userEvent.keyboard('{ArrowRight}');
  // Focus that the user moves does bring its card into view, unlike focus that was only given
  // back. The scroll is polled until it is near the top.
  await expect.poll(() => scrolled.scrollTop).toBeLessThan(100);
});

test('a mouse gives no card the focus', async () => {
  render(onPage(<Cards />, { surface: 'desktop' }));
  // Exact, since 'Options of Lamp' and 'Clear Lamp' contain the word as well.
  await userEvent.hover(page.getByLabelText('Lamp', { exact: true }));
  await userEvent.click(page.getByLabelText('Options of Lamp'));
  await userEvent.hover(page.getByRole('menuitem'));
  // The mouse has left the card for the menu, and with no focus on the card nothing else may keep
  // its buttons shown.
  await expect.element(page.getByLabelText('Options of Lamp')).not.toBeVisible();
  await userEvent.click(page.getByRole('menuitem'));
  await expect.element(page.getByRole('menuitem')).not.toBeInTheDocument();
  expect(focused()).toBeNull();
});
