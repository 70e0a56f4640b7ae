/*
 * Checks with a mocked clock that a layer closes once the overlay's delay has run out, and stays
 * after a key press or under another layer. `open` shows the layer over the only route, so
 * `canPop` turns false once no layer is left.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { NavigatorView } from '../../platform/navigator/navigator_view.tsx';
import { instantKind } from '../../platform/navigator/page.ts';
import { Router } from '../../platform/navigator/router.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { AutoDismissOverlay } from './auto_dismiss_overlay.tsx';

const { host, render } = testRoot();

afterEach(() => void vi.useRealTimers());

describe('a layer that closes itself', () => {
  async function open() {
    const router = new Router({
      routes: [{ path: '/', page: () => ({ kind: instantKind, content: 'page' }) }],
      errorPage: () => ({ kind: instantKind, content: null }),
    });
    render(<NavigatorView router={router} />);
    // Has to come before the layer is shown, or the overlay would start its timer on the real
    // clock.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    void router.showLayer(() => <AutoDismissOverlay delayMs={8000}>panel</AutoDismissOverlay>);
    await vi.waitFor(() => expect(host.textContent).toContain('panel'));
    return router;
  }

  it('does so after a while without any interaction', async () => {
    const router = await open();
    vi.advanceTimersByTime(7000);
    expect(router.canPop()).toBe(true);
    vi.advanceTimersByTime(1000);
    expect(router.canPop()).toBe(false);
  });

  // The key press stops the timer through the capturing listener on `window`, which even an event
  // that doesn't bubble passes. Under another layer the timer still fires, but finds its page no
  // longer on top.
  it.each<[string, (router: Router) => void]>([
    ['a key was pressed', () => document.body.dispatchEvent(new KeyboardEvent('keydown'))],
    ['another layer lies over it', (router) => void router.showLayer(() => 'over it')],
  ])('stays when %s', async (_why, act) => {
    const router = await open();
    act(router);
    vi.advanceTimersByTime(20_000);
    expect(router.canPop()).toBe(true);
  });
});
