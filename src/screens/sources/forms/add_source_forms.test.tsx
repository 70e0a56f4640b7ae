/*
 * Checks in a browser what the add forms ask of a source for what people type. open draws the form
 * of one kind with fake services around it and returns two records: the names of the tracked
 * events, and validate, whose calls hold the completed input. The tests type as people would and
 * then compare those.
 */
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
import type { SourceKind } from '../../../sources/records/source_kind.ts';
import { sourcesRepositoryProvider } from '../../../sources/store/sources_repository.ts';
import { AddSourceForm } from './add_source_forms.tsx';

const { render } = testRoot();

/** Nobody hears what comes of it: this is about what is asked. */
function open(kind: SourceKind) {
  const events: string[] = [];
  const tracker = { trackEvent: ({ action }: AnalyticsEvent) => void events.push(action) };
  // Never settles, so a form stays in its check and nothing gets saved. That is why a repository
  // that can only list is enough below.
  const validate = vi.fn<SourceAdapter['validate']>(() => new Promise(() => {}));
  const adapter = { validate } as never;
  render(
    onPage(<AddSourceForm kind={kind} onDone={() => {}} />, {
      surface: 'mobile',
      overrides: [
        overrideValue(analyticsServiceProvider, new AnalyticsService(tracker as never, () => true)),
        overrideValue(
          sourceAdaptersProvider,
          new Map([
            ['xtream', adapter],
            ['stremio', adapter],
          ]),
        ),
        overrideValue(sourcesRepositoryProvider, { listSources: async () => [] } as never),
        override(
          sourceRequestOptionsProvider,
          asyncProvider(() => ({ userAgent: 'test', timeoutMs: 1 })),
        ),
      ],
    }),
  );
  return { events, validate };
}

// Three presses of Enter lead from the server past the user name and the password to adding. The
// name isn't on that way, as it may stay empty.
test('Enter leads from field to field and adds the account, whose address is completed', async () => {
  const { validate } = open('xtream');
  await expect.element(page.getByLabelText('Server', { exact: true })).toHaveFocus();
  // The server is skipped, the user name is typed and the password is skipped, so the last Enter
  // finds two empty fields.
  await userEvent.keyboard('{Enter}anna{Enter}{Enter}');
  await expect.poll(() => page.getByText('Please fill this in.').elements().length).toBe(2);
  // Empty fields are noticed before anything is asked of the server.
  expect(validate).not.toHaveBeenCalled();
  // The focus is still on the password, where the last Enter left it.
  await userEvent.keyboard('lamp');
  await userEvent.click(page.getByLabelText('Server', { exact: true }));
  // All the fields are filled now, so what stops the form is the scheme, which gets a message of
  // its own.
  await userEvent.keyboard('ftp://panel.test{Enter}{Enter}{Enter}');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Invalid URL');
  await userEvent.fill(
    page.getByLabelText('Server', { exact: true }),
    '192.168.1.5:8080/get.php?password=lamp',
  );
  await userEvent.keyboard('{Enter}{Enter}{Enter}');
  await expect
    .poll(() => validate.mock.calls[0]?.[0])
    .toEqual({
      baseUrl: 'http://192.168.1.5:8080',
      username: 'anna',
      password: 'lamp',
    });
});

test('whoever types the playlist of an Xtream account is offered the account, once', async () => {
  const { events, validate } = open('m3u');
  const address = page.getByLabelText('Address of the playlist');
  await userEvent.type(address, 'http://h:8080/get.php?username=u&password=ab');
  // The address is typed key by key and names an account before its last letter, yet the banner is
  // counted once.
  expect(events).toEqual(['xtream_suggestion_shown']);
  // The first Enter only moves the focus to the banner's button; the second one accepts.
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('button', { name: 'Add as Xtream' })).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => validate.mock.calls.length).toBe(1);
  // The password is the full 'ab', so the suggestion kept up with the typing after it first
  // appeared.
  expect(validate.mock.calls[0]?.[0]).toEqual({
    baseUrl: 'http://h:8080',
    username: 'u',
    password: 'ab',
  });
  expect(events).toEqual(['xtream_suggestion_shown', 'xtream_suggestion_accepted']);
});

test.each([
  ['stremio://addon.test/key/manifest.json', 'https://addon.test/key'],
  ['stremio://192.168.1.20:7000/manifest.json', 'http://192.168.1.20:7000'],
  ['192.168.1.20:7000/manifest.json', 'http://192.168.1.20:7000'],
])('the addon that %s installs is asked at %s', async (typed, baseUrl) => {
  const { validate } = open('stremio');
  // No field is clicked first: the test relies on the form opening with the focus on its address.
  await userEvent.keyboard(`${typed}{Enter}`);
  await expect.poll(() => validate.mock.calls[0]?.[0]).toMatchObject({ baseUrl });
});
