/*
 * Checks where AddSourceStep leaves a newcomer after going back. The first test drives the step by
 * keys on the tv surface and follows the focus from the list of kinds into a form and back again.
 * The second puts the step on the only route of a router, since the import is closed there with
 * router.pop(), and counts the calls of onDone.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { NavigatorView } from '../../platform/navigator/navigator_view.tsx';
import { instantKind } from '../../platform/navigator/page.ts';
import { Router } from '../../platform/navigator/router.ts';
import { AsyncValue, overrideValue } from '../../platform/providers/providers.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { stremioAccountServiceProvider } from '../../sources/stremio/account/stremio_account_client.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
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
  // Escape plays the Back key. The step began with the focus on Xtream Codes, so finding it on
  // Playlist afterwards shows that the choice was remembered.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('button', { name: 'Playlist' })).toHaveFocus();
});

test.each([
  ['whoever has sources sees them', [sourceOf('addon')], 1],
  ['whoever has none goes on choosing', [], 0],
])('back from an import, %s', async (_, sources, doneCount) => {
  const onDone = vi.fn<() => void>();
  const step = <AddSourceStep onDone={onDone} onBack={() => {}} />;
  const router = new Router({
    routes: [{ path: '/', page: () => ({ kind: instantKind, content: step }) }],
    errorPage: () => ({ kind: instantKind, content: '' }),
  });
  // The sources are given as loaded data, so the step finds this list in the store's value when
  // the import closes.
  const overrides = [
    overrideValue(stremioAccountServiceProvider, 'http://stremio.test'),
    overrideValue(sourcesNotifierProvider, AsyncValue.data(sources)),
  ];
  render(onPage(<NavigatorView router={router} />, { surface: 'mobile', overrides }));
  const importRow = page.getByRole('button', { name: 'Import from Stremio' });
  await userEvent.click(importRow);
  // Opening the import must not end the step; closing it may.
  expect(onDone).not.toHaveBeenCalled();
  router.pop();
  await expect.element(importRow).toBeVisible();
  // One source gives 1 call; the empty list gives 0, and the step stays on its choice.
  expect(onDone).toHaveBeenCalledTimes(doneCount);
});
