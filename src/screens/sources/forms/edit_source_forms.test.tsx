/*
 * Renders the edit form in a browser and checks what it hands to the adapter's `validate`. `open`
 * gives the form one set of config values while the repository answers with another, so that a
 * test can play a change made elsewhere in the meantime. The tests submit with the Enter key and
 * then poll, because validation is reached asynchronously.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { asyncProvider, override, overrideValue } from '../../../platform/providers/providers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { SourceAdapter } from '../../../sources/adapters/source_adapter.ts';
import { sourceAdaptersProvider } from '../../../sources/adapters/source_adapters.ts';
import { sourceRequestOptionsProvider } from '../../../sources/adapters/source_request_options_provider.ts';
import type { SourceConfig } from '../../../sources/records/source_config.ts';
import { sourcesRepositoryProvider } from '../../../sources/store/sources_repository.ts';
import { sourceOf } from '../../../sources/testing/source_of.ts';
import { EditSourceForm } from './edit_source_forms.tsx';

const { render } = testRoot();

const shown = { baseUrl: 'http://panel.test', username: 'anna', password: 'old' };

/** Shows what was stored when the form opened, and tells what is asked after a change. */
function open(opened: SourceConfig, now: SourceConfig) {
  // Where `opened` and `now` differ, the validated values tell which of the two a field was taken
  // from.
  const stored = sourceOf('s1', { configValues: now });
  // Never answered: this is about what is asked.
  const validate = vi.fn<SourceAdapter['validate']>(() => new Promise(() => {}));
  render(
    onPage(<EditSourceForm source={{ ...stored, configValues: opened }} />, {
      surface: 'mobile',
      overrides: [
        overrideValue(sourcesRepositoryProvider, { findById: async () => stored } as never),
        overrideValue(sourceAdaptersProvider, new Map([['xtream', { validate } as never]])),
        override(
          sourceRequestOptionsProvider,
          asyncProvider(() => ({ userAgent: 'test', timeoutMs: 1 })),
        ),
      ],
    }),
  );
  return validate;
}

test('a form that was open while another device changed the password hands on only what was typed', async () => {
  // Only the password differs: `old` in the form, `new` in the repository.
  const validate = open(shown, { ...shown, password: 'new' });
  await userEvent.fill(page.getByLabelText('Username'), 'bob');
  // The first Enter leads from the username to the password, the second submits.
  await userEvent.keyboard('{Enter}{Enter}');
  // `old` here would mean that an untouched field had overwritten the other device's change.
  await expect
    .poll(() => validate.mock.calls[0]?.[0])
    .toEqual({ baseUrl: 'http://panel.test', username: 'bob', password: 'new' });
});

test('a server that was pasted with its password shows none, and is kept without it', async () => {
  const pasted = { ...shown, baseUrl: 'http://panel.test/get.php?username=anna&password=old' };
  const validate = open(pasted, pasted);
  const server = page.getByLabelText('Server', { exact: true });
  await expect.element(server).toHaveValue('http://panel.test');
  await userEvent.click(server);
  // One Enter more than above, as this starts a field earlier, at the server.
  await userEvent.keyboard('{Enter}{Enter}{Enter}');
  // Nothing was typed, yet the short address is handed on, since the form compares with the stored
  // one.
  await expect.poll(() => validate.mock.calls[0]?.[0]).toEqual(shown);
});
