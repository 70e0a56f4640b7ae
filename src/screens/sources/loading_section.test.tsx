/*
 * Runs the loading section in a real navigator on a TV surface and checks that its button ignores
 * a press that comes too soon. The clock is replaced by a fake one, so the test decides how long
 * the loader has been shown.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { NavigatorView } from '../../platform/navigator/navigator_view.tsx';
import { instantKind } from '../../platform/navigator/page.ts';
import { Router } from '../../platform/navigator/router.ts';
import { ProviderContainer } from '../../platform/providers/providers.ts';
import { ProviderScope } from '../../platform/providers/react.tsx';
import { testRoot } from '../../platform/testing/test_root.ts';
import { OnSurface } from '../../workbench/on_surface.tsx';
import { LoadingSection } from './loading_section.tsx';

const { render } = testRoot();

test('the second press of OK on the page before leaves no loader, a later one does', async () => {
  const time = new FakeTime();
  const loader = { kind: instantKind, content: <LoadingSection title="Asking" /> };
  const sources = { kind: instantKind, content: null };
  const router = new Router({
    routes: [
      { path: '/', page: () => loader },
      { path: '/settings/sources', page: () => sources },
    ],
    errorPage: () => loader,
  });
  render(
    <ProviderScope container={new ProviderContainer({ overrides: time.overrides })}>
      <OnSurface surface="tv">
        <NavigatorView router={router} />
      </OnSurface>
    </ProviderScope>,
  );
  // Focus is set by hand because Enter goes to the focused element, as OK on a remote does.
  const pressWayOn = async () => {
    await expect.element(page.getByRole('button')).toBeVisible();
    page.getByRole('button').element().closest('button')?.focus();
    await userEvent.keyboard('{Enter}');
  };
  await pressWayOn();
  // The press came before any time was passed on, so it falls within the 800 ms limit.
  expect(router.state.location).toBe('/');
  // 1000 ms is more than 800, so the next press counts.
  await time.pass(1000);
  await pressWayOn();
  expect(router.state.location).toBe('/settings/sources');
});
