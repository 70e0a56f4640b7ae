/*
 * Checks where arrow keys lead under both traversal policies, on screens of boxes given as left,
 * top, width and height. `setUp` builds a fresh screen, registry, history and policy, and its
 * `press` answers with the label of the element that got the focus. The first suite holds what the
 * policies share, the later ones where they part and how the shell's policy treats rows and lists.
 */
import { describe, expect, it } from 'vitest';
import { TestScreen } from '../testing/test_screen.ts';
import type { TestNode } from '../testing/test_screen.ts';
import { FocusHistory } from './focus_history.ts';
import { FocusRegionRegistry } from './focus_region_registry.ts';
import type { Direction } from './geometry.ts';
import { RegionFocusTraversalPolicy } from './region_focus_traversal_policy.ts';
import { ShellRegionTraversalPolicy } from './shell_region_traversal_policy.ts';

type Policy = typeof RegionFocusTraversalPolicy | typeof ShellRegionTraversalPolicy;

function setUp(Policy: Policy) {
  const screen = new TestScreen();
  const registry = new FocusRegionRegistry();
  const history = new FocusHistory();
  const policy = new Policy(registry, history);
  return {
    screen,
    registry,
    history,
    /** Where the arrow leads to; nothing when the focus stays. */
    press: (from: TestNode, direction: Direction): string | undefined => {
      // Cleared first, so that whatever is found here afterwards was focused by this very move.
      screen.focused = undefined;
      const hasMoved = policy.move(from, direction);
      expect(hasMoved).toBe(screen.focused !== undefined);
      // The assignment above narrows the type to undefined, and the compiler doesn't see that
      // `move` may have changed the value.
      return (screen.focused as TestNode | undefined)?.label;
    },
  };
}

describe.each([
  ['everywhere', RegionFocusTraversalPolicy],
  ['in the shell', ShellRegionTraversalPolicy],
])('%s', (_where, Policy) => {
  it.each<[string, Direction, string | undefined]>([
    ['prefers what is in line on the way right', 'right', 'in line'],
    ['prefers what is near on the way down', 'down', 'aside'],
    ['passes over what overlaps by more than a pixel', 'up', undefined],
    ['lets a single pixel overlap', 'left', 'touching'],
  ])('%s', (_why, direction, expected) => {
    const { screen, registry, press } = setUp(Policy);
    const from = screen.add('from', [100, 100, 20, 20]);
    // To the right, `distanceTowards` gives 100 for 'in line' and 60 + 2 * 20 = 100 for 'lower',
    // so a factor below 2 would favour 'lower'. Downwards 'aside' costs 60 + 0.5 * 30 = 75 against
    // 100 for 'below'. 'overlapping' reaches 2 pixels into `from`, 'touching' just the 1 that is
    // tolerated.
    const others = [
      screen.add('in line', [200, 100, 20, 20]),
      screen.add('lower', [160, 105, 20, 50]),
      screen.add('below', [100, 200, 20, 20]),
      screen.add('aside', [130, 160, 20, 20]),
      screen.add('touching', [81, 100, 20, 20]),
      screen.add('overlapping', [100, 82, 20, 20]),
    ];
    for (const node of [from, ...others]) registry.register('tv-page', node);
    expect(press(from, direction)).toBe(expected);
  });

  it('goes from the rail to where the page was left, and back to the selected destination', () => {
    const { screen, registry, history, press } = setUp(Policy);
    const home = screen.add('home', [0, 0, 50, 50]);
    const search = screen.add('search', [0, 60, 50, 50]);
    const first = screen.add('first', [100, 0, 50, 50]);
    const hero = screen.add('hero', [100, 60, 50, 50]);
    const card = screen.add('card', [100, 120, 50, 50]);
    registry.register('tv-rail', home, { isEntryPoint: true });
    registry.register('tv-rail', search, { isEntryPoint: true, priority: 100 });
    registry.register('tv-page', first);
    registry.register('tv-page', card);
    // With nothing remembered and no entry point in the page, the rule ends at the element
    // registered first.
    expect(press(home, 'right')).toBe('first');
    registry.register('tv-page', hero, { isEntryPoint: true });
    expect(press(home, 'right')).toBe('hero');
    history.record({ node: card, region: 'tv-page' });
    expect(press(home, 'right')).toBe('card');
    // What can't take the focus is no longer remembered, so the rule falls back to the entry
    // point.
    card.canTakeFocus = false;
    expect(press(home, 'right')).toBe('hero');
    expect(press(hero, 'left')).toBe('search');
  });

  it('keeps the focus in an overlay, and off a covered page', () => {
    const { screen, registry, press } = setUp(Policy);
    const cancel = screen.add('cancel', [100, 100, 50, 20]);
    const quit = screen.add('quit', [160, 100, 50, 20]);
    const behind = screen.add('behind', [300, 100, 50, 20]);
    behind.isCovered = true;
    registry.register('tv-overlay', quit, { isEntryPoint: true });
    registry.register('tv-overlay', cancel, { isEntryPoint: true, priority: 100 });
    registry.register('tv-overlay', behind, { isEntryPoint: true, priority: 200 });
    // 'behind' has the highest priority but is unusable while covered. Nothing else lies to the
    // right of 'quit', so the overlay's rule leads back to the next best entry.
    expect(press(quit, 'right')).toBe('cancel');
    // Once nothing covers it, it is as good as before.
    behind.isCovered = false;
    expect(press(quit, 'right')).toBe('behind');
  });
});

describe('at the edge of a region that no rule leaves', () => {
  it.each([
    ['takes whatever is near', RegionFocusTraversalPolicy, 'elsewhere'],
    ['stays within the shell', ShellRegionTraversalPolicy, undefined],
  ])('%s', (_what, Policy, expected) => {
    const { screen, registry, press } = setUp(Policy);
    const card = screen.add('card', [0, 0, 50, 50]);
    // Registered in no region, so it can be found only by a search that goes beyond the registry.
    screen.add('elsewhere', [100, 0, 50, 50]);
    registry.register('tv-page', card);
    expect(press(card, 'right')).toBe(expected);
  });
});

describe('a row whose next card is further away than another row', () => {
  it.each([
    ['loses against it', RegionFocusTraversalPolicy, 'other row'],
    ['wins within the shell', ShellRegionTraversalPolicy, 'same row'],
  ])('%s', (_what, Policy, expected) => {
    const { screen, registry, press } = setUp(Policy);
    const row = { horizontal: 'upper', vertical: 'page' };
    const from = screen.add('from', [0, 0, 50, 50], row);
    const same = screen.add('same row', [400, 0, 50, 50], row);
    const other = screen.add('other row', [60, 60, 50, 50], { ...row, horizontal: 'lower' });
    for (const node of [from, same, other]) registry.register('tv-page', node);
    // By distance the other row wins with 60 + 2 * 60 = 180 against 400. The shell's policy asks
    // the element's own row first, so the two are not compared.
    expect(press(from, 'right')).toBe(expected);
    expect(press(from, 'down')).toBe('other row');
  });
});

// Downwards 'near' costs 125 + 0.5 * 5 = 127.5, while the second row begins 230 below the center
// of 'play': no card in it can be nearer, so 'far' stays unmeasured. Upwards no row begins above
// 'play', and to the right cards in rows are dropped before they are measured.
it.each<[Direction, string | undefined, readonly string[]]>([
  ['down', 'near', ['play', 'near']],
  ['up', undefined, ['play']],
  ['right', undefined, ['play']],
])('%s lays out no row that has nothing to offer', (direction, expected, measured) => {
  const { screen, registry, press } = setUp(ShellRegionTraversalPolicy);
  const play = screen.add('play', [100, 10, 90, 40], { vertical: 'page' });
  screen.scrollables.set('first row', [0, 60, 960, 200]);
  screen.scrollables.set('second row', [0, 260, 960, 200]);
  const cards = [
    screen.add('near', [100, 80, 100, 150], { horizontal: 'first row', vertical: 'page' }),
    screen.add('far', [100, 280, 100, 150], { horizontal: 'second row', vertical: 'page' }),
  ];
  for (const node of [play, ...cards]) registry.register('tv-page', node);
  expect(press(play, direction)).toBe(expected);
  expect([...screen.measured]).toEqual(measured);
});

describe('where a row or a list ends', () => {
  const press = (from: string, direction: Direction) => {
    const { screen, registry, press: pressFrom } = setUp(ShellRegionTraversalPolicy);
    const upper = { horizontal: 'upper' };
    const lower = { horizontal: 'lower' };
    const list = { vertical: 'list' };
    screen.scrollables.set('upper', [90, 100, 800, 90]);
    screen.scrollables.set('lower', [90, 200, 800, 90]);
    screen.scrollables.set('list', [200, 300, 300, 150]);
    screen.scrollables.set('groups', [520, 300, 90, 150]);
    // 'hidden group' begins at 460, below the end of its own list at 450, and so counts as
    // scrolled away. Otherwise it would be the way right from 'info'.
    const page = [
      screen.add('play', [100, 10, 90, 40]),
      screen.add('info', [200, 10, 90, 40]),
      screen.add('scrolled away', [-80, 100, 170, 90], upper),
      screen.add('upper', [500, 100, 170, 90], upper),
      screen.add('first', [110, 200, 170, 90], lower),
      screen.add('last', [300, 200, 170, 90], lower),
      screen.add('key', [100, 395, 40, 40]),
      screen.add('result', [200, 300, 300, 40], list),
      screen.add('last result', [200, 350, 300, 40], list),
      screen.add('hidden group', [520, 460, 90, 40], { vertical: 'groups' }),
      screen.add('button', [190, 520, 90, 20]),
    ];
    registry.register('tv-rail', screen.add('rail', [0, 0, 80, 50]));
    for (const node of page) registry.register('tv-page', node);
    return pressFrom(
      page.find(({ label }) => label === from)!,
      direction,
    );
  };

  // Rows are not entered sideways, which rules out 'upper' from 'last' and 'scrolled away' from
  // 'first'. Below 'last result', 'key' would cost 45 + 115 = 160 against 217.5 for 'button', but
  // it begins at 395, beside the list that ends at 450. To the left that list sets no bound, since
  // it scrolls vertically.
  it.each<[string, Direction, string | undefined]>([
    ['last', 'right', undefined],
    ['first', 'left', 'rail'],
    ['info', 'right', undefined],
    ['last result', 'down', 'button'],
    ['last result', 'left', 'key'],
  ])('%s, %s: %s', (from, direction, expected) => {
    expect(press(from, direction)).toBe(expected);
  });
});
