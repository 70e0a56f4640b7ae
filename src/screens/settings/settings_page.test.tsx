/*
 * Checks that the settings list keeps its scroll offset when the page is taken away and shown
 * again. It runs in a real browser, as scrolling needs true layout.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import type { AppSettings } from '../../core/settings/app_settings.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import {
  AsyncValue,
  override,
  overrideValue,
  provider,
} from '../../platform/providers/providers.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { SettingsPage } from './settings_page.tsx';

const { render } = testRoot();

// The role names the element that scrolls: main in the single column at 390 px, navigation in the
// two columns at 1200 px.
test.each<[AppSurface, number, string]>([
  ['mobile', 390, 'main'],
  // There the list scrolls by itself.
  ['desktop', 1200, 'navigation'],
])(
  'whoever comes back to the settings of a %s finds them where they were',
  async (surface, width, role) => {
    // A height of 300 px makes the list overflow, so that 150 can be reached.
    await page.viewport(width, 300);
    const overrides = [
      overrideValue(appSurfaceProvider, surface),
      override(
        appSettingsProvider,
        provider(() => AsyncValue.data({} as AppSettings)),
      ),
    ];
    const show = async () => {
      const view = <SettingsPage pageOf={() => null} />;
      render(onPage(view, { surface, overrides }));
      await expect.element(page.getByRole('heading', { name: 'Settings' })).toBeVisible();
      return page.getByRole(role).element();
    };
    const scroller = await show();
    scroller.scrollTop = 150;
    // The scroll event follows the assignment later. Waiting for it lets listeners added earlier
    // to this element hear of the 150 before the page is removed.
    await new Promise((resolve) => scroller.addEventListener('scroll', resolve, { once: true }));
    render(null);
    // The second show mounts afresh, so the offset has to come from outside the old elements.
    expect((await show()).scrollTop).toBe(150);
  },
);
