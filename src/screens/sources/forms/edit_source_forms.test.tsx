import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { asyncProvider, override, overrideValue } from '../../../platform/providers/providers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { SourceAdapter } from '../../../sources/adapters/source_adapter.ts';
import { sourceAdaptersProvider } from '../../../sources/adapters/source_adapters.ts';
import { sourceRequestOptionsProvider } from '../../../sources/adapters/source_request_options_provider.ts';
import { sourcesRepositoryProvider } from '../../../sources/store/sources_repository.ts';
import { sourceOf } from '../../../sources/testing/source_of.ts';
import { EditSourceForm } from './edit_source_forms.tsx';

const { render } = testRoot();

test('a form that was open while another device changed the password hands on only what was typed', async () => {
  const shown = { baseUrl: 'http://panel.test', username: 'anna', password: 'old' };
  const stored = sourceOf('s1', { configValues: { ...shown, password: 'new' } });
  // Never answered: this is about what is asked.
  const validate = vi.fn<SourceAdapter['validate']>(() => new Promise(() => {}));
  render(
    onPage(<EditSourceForm source={{ ...stored, configValues: shown }} />, {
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
  await userEvent.fill(page.getByLabelText('Username'), 'bob');
  await userEvent.keyboard('{Enter}{Enter}');
  await expect
    .poll(() => validate.mock.calls[0]?.[0])
    .toEqual({ baseUrl: 'http://panel.test', username: 'bob', password: 'new' });
});
