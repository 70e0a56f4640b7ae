import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { overrideValue } from '../../platform/providers/providers.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { stremioAccountServiceProvider } from '../../sources/stremio/account/stremio_account_client.ts';
import { AddSourceStep } from './add_source_step.tsx';

const { render } = testRoot();

test('with a remote, Back leads from a form to the kind of source that was chosen', async () => {
  const nothing = () => undefined;
  render(onPage(<AddSourceStep onDone={nothing} onBack={nothing} />, { surface: 'tv' }));
  await expect.element(page.getByRole('button', { name: 'Xtream Codes' })).toHaveFocus();
  await userEvent.keyboard('{ArrowDown}');
  await expect.element(page.getByRole('button', { name: 'Playlist' })).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByLabelText('Address of the playlist')).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('button', { name: 'Playlist' })).toHaveFocus();
});

test('the choice is gone when people come back from an import', async () => {
  const onDone = vi.fn<() => void>();
  const overrides = [overrideValue(stremioAccountServiceProvider, 'http://stremio.test')];
  render(
    onPage(<AddSourceStep onDone={onDone} onBack={() => {}} />, { surface: 'mobile', overrides }),
  );
  await userEvent.click(page.getByRole('button', { name: 'Import from Stremio' }));
  expect(onDone).toHaveBeenCalledOnce();
});
