/*
 * Presses the community link on the about page twice, first with an opening that fails and then
 * with one that works, and checks that only the second is counted. The host and the analytics
 * service are mocks with just the one method that the test watches, and the other providers get
 * fixed values.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { AnalyticsEvent } from '../../../core/analytics/analytics_event.ts';
import {
  type AnalyticsService,
  analyticsServiceProvider,
} from '../../../core/analytics/analytics_service.ts';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import { SnackBarHost } from '../../../orvy_design/notices/snack_bar_host.tsx';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import type { Host } from '../../../platform/host/host.ts';
import { AsyncValue, overrideValue } from '../../../platform/providers/providers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import {
  appUpdateControllerProvider,
  NOTHING_KNOWN,
} from '../../../updates/app_update_controller.ts';
import { hearsOfUpdatesProvider } from '../../../updates/app_update_providers.ts';
import { AboutPage } from './about_page.tsx';
import { communityLinkProvider } from './community_link.ts';

const { render } = testRoot();

test('a community link counts once it has opened', async () => {
  // Has no answer of its own: each click below gets one that is set just before it.
  const openOutside = vi.fn<(link: string) => Promise<void>>();
  const trackEvent = vi.fn<(event: AnalyticsEvent) => void>();
  const overrides = [
    overrideValue(communityLinkProvider, AsyncValue.data('https://site.test/community')),
    overrideValue(hearsOfUpdatesProvider, AsyncValue.data(false)),
    overrideValue(appUpdateControllerProvider, AsyncValue.data(NOTHING_KNOWN)),
    overrideValue(hostProvider, { device: { openOutside } } as unknown as Host),
    overrideValue(analyticsServiceProvider, { trackEvent } as unknown as AnalyticsService),
  ];
  // The notice about a failed opening appears in this host, where the test finds it by its role.
  const view = (
    <SnackBarHost>
      <AboutPage />
    </SnackBarHost>
  );
  render(onPage(view, { surface: 'desktop', overrides }));
  const row = page.getByRole('button', { name: 'Community' });
  openOutside.mockRejectedValueOnce(new Error('No browser'));
  await row.click();
  // Once the notice is there the failure has been handled, so the next check doesn't come too
  // early.
  await expect.element(page.getByRole('status')).toBeVisible();
  expect(trackEvent).not.toHaveBeenCalled();
  openOutside.mockResolvedValueOnce();
  await row.click();
  // Comparing the whole list of calls also proves that the first click added none.
  await expect
    .poll(() => trackEvent.mock.calls)
    .toEqual([[new AnalyticsEvent('community', 'discord_opened', 'about')]]);
});
