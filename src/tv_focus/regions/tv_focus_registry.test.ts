/*
 * Checks which element gets the focus back after a navigation, and when the focus is left alone.
 * The tests share a rail and a page whose entry point is 'hero', while 'card' is reached through
 * the history. They record in the history or make elements unusable, then compare the answer of a
 * restore with what the screen has focused.
 */
import { expect, it, vi } from 'vitest';
import { TestScreen } from '../testing/test_screen.ts';
import { FocusHistory } from './focus_history.ts';
import { FocusRegionRegistry } from './focus_region_registry.ts';
import { TvFocusRegistry } from './tv_focus_registry.ts';

function setUp() {
  const screen = new TestScreen();
  const scope = { registry: new FocusRegionRegistry(), history: new FocusHistory() };
  const rail = screen.add('rail', [0, 0, 10, 10]);
  const hero = screen.add('hero', [20, 0, 10, 10]);
  const card = screen.add('card', [20, 20, 10, 10]);
  scope.registry.register('tv-rail', rail, { isEntryPoint: true, priority: 100 });
  scope.registry.register('tv-page', hero, { isEntryPoint: true });
  scope.registry.register('tv-page', card);
  const focus = new TvFocusRegistry(() => screen.focused);
  focus.setRoute('/search?q=a');
  return { screen, scope, focus, rail, hero, card };
}

it('settles after a navigation where the page was left, or at its best entry', () => {
  const { screen, scope, focus, rail, hero, card } = setUp();
  rail.focus();
  // False although the focus has just moved to 'hero': the answer tells where it was before the
  // call, so it takes a second call to confirm.
  expect(focus.restoreFocusForRoute(scope)).toBe(false);
  expect(screen.focused).toBe(hero);
  expect(focus.restoreFocusForRoute(scope)).toBe(true);

  scope.history.record({ node: card, region: 'tv-page', route: '/search' });
  // Recorded last but for another route, so it must not win. The lookup uses the path alone, which
  // is why '/search?q=a' finds what was recorded for '/search'.
  scope.history.record({ node: hero, region: 'tv-page', route: '/home' });
  rail.focus();
  focus.restoreFocusForRoute(scope);
  expect(screen.focused).toBe(card);
});

it('moves what has the focus only when forced', () => {
  const { screen, scope, focus, rail, hero, card } = setUp();
  scope.history.record({ node: card, region: 'tv-page', route: '/search' });
  hero.focus();
  expect(focus.restoreFocus(scope)).toBe(true);
  expect(screen.focused).toBe(hero);
  focus.restoreFocus(scope, true);
  expect(screen.focused).toBe(card);

  // The rail keeps it as long as the page has something to come back to.
  rail.focus();
  focus.restoreFocus(scope);
  expect(screen.focused).toBe(rail);
  // With 'card' out, nothing is remembered for the route, and the rail gives the focus up to the
  // page's best entry.
  card.canTakeFocus = false;
  focus.restoreFocus(scope);
  expect(screen.focused).toBe(hero);
});

it('finds a card that went by its name when it is built anew on its page', () => {
  const { screen, scope, focus, hero, card } = setUp();
  // Registered in no region, so `bestNode` can't return it; it can come only from the history, by
  // the name it shares with 'card'.
  const twin = screen.add('card', [20, 60, 10, 10]);
  let isSamePage = true;
  // Reads the variable at each call, so the test can change the answer for an entry already
  // recorded.
  const sharesPage = () => isSamePage;
  scope.history.record({ node: card, region: 'tv-page', route: '/search', sharesPage });
  scope.history.record({ node: hero, region: 'tv-page', route: '/home' });
  const restored = () => {
    focus.restoreFocus(scope, true);
    return screen.focused;
  };
  // Another row may show the same title.
  expect(restored()).toBe(card);
  card.canTakeFocus = false;
  expect(restored()).toBe(twin);
  // Who opens the page again begins at its top.
  isSamePage = false;
  expect(restored()).toBe(hero);
  isSamePage = true;
  twin.canTakeFocus = false;
  expect(restored()).toBe(hero);
});

it('falls back to the rail, and says when there is nothing at all', () => {
  const { screen, scope, focus, rail, hero, card } = setUp();
  hero.isCovered = true;
  card.isCovered = true;
  expect(focus.restoreFocus(scope)).toBe(true);
  expect(screen.focused).toBe(rail);
  rail.isCovered = true;
  // Forced, because the rail still has the focus and an unforced call would return true without
  // looking for a target.
  expect(focus.restoreFocus(scope, true)).toBe(false);
});

it('tells of a new location only', () => {
  const { focus } = setUp();
  const listener = vi.fn<() => void>();
  focus.subscribe(listener);
  // The same location that `setUp` has set, so the listener stays silent until the next line.
  focus.setRoute('/search?q=a');
  focus.setRoute('/home');
  expect(listener).toHaveBeenCalledOnce();
});
