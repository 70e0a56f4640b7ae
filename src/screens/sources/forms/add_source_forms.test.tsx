import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { AnalyticsEvent } from '../../../core/analytics/analytics_event.ts';
import {
  AnalyticsService,
  analyticsServiceProvider,
} from '../../../core/analytics/analytics_service.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { asyncProvider, override, overrideValue } from '../../../platform/providers/providers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { SourceAdapter } from '../../../sources/adapters/source_adapter.ts';
import { sourceAdaptersProvider } from '../../../sources/adapters/source_adapters.ts';
import { sourceRequestOptionsProvider } from '../../../sources/adapters/source_request_options_provider.ts';
import { AddSourceForm } from './add_source_forms.tsx';

const { render } = testRoot();

test('whoever types the playlist of an Xtream account is offered the account, once', async () => {
  const events: string[] = [];
  const tracker = { trackEvent: ({ action }: AnalyticsEvent) => void events.push(action) };
  // Nobody hears what comes of it: this is about what is asked.
  const validate = vi.fn<SourceAdapter['validate']>(() => new Promise(() => {}));
  render(
    onPage(<AddSourceForm kind="m3u" onDone={() => {}} />, {
      surface: 'mobile',
      overrides: [
        overrideValue(analyticsServiceProvider, new AnalyticsService(tracker as never, () => true)),
        overrideValue(sourceAdaptersProvider, new Map([['xtream', { validate } as never]])),
        override(
          sourceRequestOptionsProvider,
          asyncProvider(() => ({ userAgent: 'test', timeoutMs: 1 })),
        ),
      ],
    }),
  );
  const address = page.getByLabelText('Address of the playlist');
  await userEvent.type(address, 'http://h:8080/get.php?username=u&password=ab');
  expect(events).toEqual(['xtream_suggestion_shown']);
  await userEvent.click(page.getByRole('button', { name: 'Add as Xtream' }));
  await expect.poll(() => validate.mock.calls.length).toBe(1);
  expect(validate.mock.calls[0]?.[0]).toEqual({
    baseUrl: 'http://h:8080',
    username: 'u',
    password: 'ab',
  });
  expect(events).toEqual(['xtream_suggestion_shown', 'xtream_suggestion_accepted']);
});
