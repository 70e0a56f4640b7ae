/*
 * Tests the rules behind page art without rendering anything: when BackdropArtRegistry tells its
 * listeners and marks art as initial, which page TvAmbientRegistry picks, and what backdropLookAt
 * returns at chosen moments. Animations are either resting ones or controllers that the test moves
 * itself.
 */
import { describe, expect, test, vi } from 'vitest';
import { restingAnimation } from '../../platform/animation/animation.ts';
import { AnimationController } from '../../platform/animation/animation_controller.ts';
import { BackdropArtRegistry } from './backdrop_art_registry.ts';
import { backdropLookAt } from './backdrop_look.ts';
import { TvAmbientRegistry } from './tv_ambient_registry.ts';

/**
 * Owners are told apart by identity, so each page needs one object that stays the same.
 */
const home = { name: 'home' };
const details = { name: 'details' };
const settled = restingAnimation('completed');

describe('the art of the pages', () => {
  const art = (key: string, extent = 300) => ({ key, extent, view: null });

  test('is told of only when something changed', () => {
    const registry = new BackdropArtRegistry();
    const onChange = vi.fn<() => void>();
    registry.subscribe(onChange);
    registry.register(home, art('a'), settled);
    registry.register(home, art('a'), settled);
    expect(onChange).toHaveBeenCalledTimes(1);
    // The same key with another extent counts as a change, and so does the first of the two
    // previews: 1 + 1 + 1 = 3.
    registry.register(home, art('a', 400), settled);
    registry.setPreview(home, art('b', 0));
    registry.setPreview(home, art('b', 0));
    expect(onChange).toHaveBeenCalledTimes(3);
    // Removes the entry and its preview in one publication; the second call finds neither and
    // stays silent.
    registry.unregister(home);
    registry.unregister(home);
    expect(onChange).toHaveBeenCalledTimes(4);
    expect(registry.state).toEqual({ entries: [], preview: undefined });
  });

  test('fades in by itself only where it comes late to the topmost page', () => {
    const registry = new BackdropArtRegistry();
    const arriving = new AnimationController({ durationMs: 100 });
    registry.register(home, undefined, settled);
    registry.register(details, art('a'), arriving);
    // Neither is initial: details isn't settled yet, and home, though settled, isn't the newest
    // entry.
    registry.register(home, art('b'), settled);
    expect(registry.state.entries.map(({ isInitial }) => isInitial)).toEqual([false, false]);
    registry.unregister(details);
    // Takes the art away first, since only an entry without art can become initial.
    registry.register(home, undefined, settled);
    registry.register(home, art('b'), settled);
    expect(registry.state.entries.map(({ isInitial }) => isInitial)).toEqual([true]);
  });
});

test('the colours of a page give way to those below as soon as it begins to leave', () => {
  const registry = new TvAmbientRegistry();
  const page = new AnimationController({ durationMs: 100 }, 1);
  registry.register(home, 'home.jpg', null, settled);
  registry.register(details, 'details.jpg', null, page);
  expect(registry.current?.key).toBe('details.jpg');
  // The status change alone makes the registry choose again, although details is still registered.
  page.jumpTo(0);
  expect(registry.current?.key).toBe('home.jpg');
  // A topmost page without a picture clears the colours instead of keeping the last ones.
  registry.register(home, undefined, null, settled);
  expect(registry.current).toBeUndefined();
});

// Each row changes only what matters to it. Page 0.3 lies before the start at 0.33, so nothing has
// faded in and the zoom is the full 0.12. On the way out the fade is over at 0.6, which leaves the
// zoom at 0.06. A cover of 0.75 leaves 1 - 0.75 = 0.25.
test.each([
  ['before its page is seen', { page: 0.3 }, {}, { opacity: 0, scale: 1.12, extent: 400 }],
  ['at rest', {}, {}, { opacity: 1, scale: 1, extent: 400 }],
  [
    'gone early on the way out',
    { page: 0.6, isPageLeaving: true },
    {},
    { opacity: 0, scale: 1.06 },
  ],
  ['under a plain page', { cover: 0.75 }, {}, { opacity: 0.25, scale: 1 }],
  ['growing from the same art', { page: 0.33 }, { startExtent: 300 }, { opacity: 1, extent: 300 }],
  ['coming late', { fadeIn: 0 }, {}, { opacity: 0 }],
])('art looks right %s', (_when, moment, way, expected) => {
  const look = backdropLookAt(
    { page: 1, isPageLeaving: false, fadeIn: 1, cover: 0, ...moment },
    { extent: 400, startExtent: undefined, isKeyChanged: true, ...way },
  );
  // Compares only the fields a row names, so some leave out the extent or the scale.
  expect(look).toMatchObject(expected);
});
