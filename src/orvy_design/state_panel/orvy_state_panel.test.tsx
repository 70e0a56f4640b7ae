/*
 * Renders the panel into a host of a chosen height and reads sizes, text and focus back from the
 * DOM. Every test goes through `show`, which lays its changes over one example and waits for the
 * panel. Checks on things that settle later, such as padding, focus and the opening of details,
 * are polled.
 */
import icon from '@material-symbols/svg-400/rounded/error-fill.svg';
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { testRoot } from '../../platform/testing/test_root.ts';
import { TvFocusScope } from '../../tv_focus/scope/tv_focus_scope.tsx';
import { ThemeScope } from '../theme/theme_scope.tsx';
import { OrvyStatePanel, type OrvyStatePanelProps } from './orvy_state_panel.tsx';

const { host, render } = testRoot();

const example = {
  icon,
  title: 'No channel',
  message: 'Nothing matches your search.',
  hint: 'Try another word.',
  details: 'Error 404',
  tone: 'neutral',
  density: 'page',
  primaryAction: { label: 'Retry', focusId: 'example:retry' },
  secondaryActions: [{ label: 'Back', focusId: 'example:back' }],
} as const satisfies OrvyStatePanelProps;

/**
 * A key in `change` replaces the example's whole value, so a changed action has to spread the old
 * one itself. Without a height the host is as high as its content.
 */
async function show(change: Partial<typeof example> | object, height?: number, isTv = false) {
  host.style.height = height ? `${height}px` : 'auto';
  render(
    <ThemeScope isTvLayout={isTv}>
      <TvFocusScope isTv={isTv}>
        <OrvyStatePanel {...example} {...change} />
      </TvFocusScope>
    </ThemeScope>,
  );
  await expect.poll(() => host.querySelector('section')).not.toBeNull();
}

// A page gets small below 620 pixels, so 400 leads to the smaller padding and 700 to the normal
// one.
test.each([
  ['little room', 400, '16px', true],
  ['enough room', 700, '20px', true],
  ['a height that the content decides', undefined, '20px', false],
])('a page panel in %s', async (_where, height, padding, isCentred) => {
  await show({}, height);
  const card = host.querySelector('section')!;
  await expect.poll(() => getComputedStyle(card).padding).toBe(padding);
  const { top, bottom } = card.getBoundingClientRect();
  const around = host.getBoundingClientRect();
  // Holds without spare room as well: both distances are then zero, and only the next check tells
  // that case apart.
  expect(top - around.top).toBeCloseTo(around.bottom - bottom, 0);
  expect(top > around.top).toBe(isCentred);
});

test('a panel that is too high for its room can be scrolled to both of its ends', async () => {
  await show({ message: 'Nothing matches your search. '.repeat(80) }, 300);
  const room = host.firstElementChild!;
  const card = host.querySelector('section')!;
  // Plain centring would push the top of a card this high out above the room, where no scrolling
  // gets to it.
  expect(card.getBoundingClientRect().top).toBe(room.getBoundingClientRect().top);
  expect(room.scrollHeight).toBe(card.offsetHeight);
});

test.each([
  ['section', ['No channel', 'Nothing', 'Try another', 'Details', 'Retry', 'Back']],
  ['compact', ['No channel', 'Nothing', 'Retry']],
  ['banner', ['No channel', 'Nothing', 'Retry', 'Back']],
  ['overlay', ['No channel', 'Nothing', 'Retry', 'Back']],
])('a panel of density "%s" leaves out what has no place in it', async (density, expected) => {
  await show({ density });
  const all = ['No channel', 'Nothing', 'Try another', 'Details', 'Retry', 'Back'];
  // The filter keeps the order of `all`, so the expected lists have to follow that order too.
  expect(all.filter((text) => host.textContent.includes(text))).toEqual(expected);
});

test('on a TV the first action of a page has the focus, and the remote reaches the others', async () => {
  const onPressed = vi.fn<() => void>();
  // The example's actions have no `onPressed`. The first one needs it here to be counted, while
  // the second takes the focus without it.
  await show({ primaryAction: { ...example.primaryAction, onPressed } }, 500, true);
  const focused = () => (document.activeElement as HTMLElement).dataset['focusId'];
  await expect.poll(focused).toBe('example:retry');
  await userEvent.keyboard('{Enter}');
  expect(onPressed).toHaveBeenCalledOnce();
  await userEvent.keyboard('{ArrowDown}');
  expect(focused()).toBe('example:back');
});

test('details open and close', async () => {
  await show({});
  const details = host.querySelector('pre')!;
  const height = () => details.parentElement!.offsetHeight;
  // Closed details stay in the DOM, so their height and an inert ancestor are checked, not whether
  // they exist.
  expect([height(), details.closest('[inert]') !== null]).toEqual([0, true]);
  host.querySelector<HTMLElement>('[data-focus-id="state:details"]')!.click();
  await expect.poll(height).toBeGreaterThan(30);
  expect(details.closest('[inert]')).toBeNull();
});
