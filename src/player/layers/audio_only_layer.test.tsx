/*
 * Plays a radio station in a narrow window and checks that the loader and the audio-only notice
 * take turns when the cache runs dry and fills again. Engine properties are told to a staged
 * player, whose whole layout is rendered.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { viewSize } from '../../orvy_design/layout/view_size.ts';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { resizeWindow } from '../../platform/testing/resize_window.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { PlayerLayout } from '../layout/player_layout.tsx';
import { channelFor, PlayerStage } from '../testing/player_stage.ts';

const { render } = testRoot();

test('while a radio station stalls, the loader takes the place of "Audio only", which comes back', async () => {
  const dockedLivePanelBuilder = () => <div />;
  const inputs = { surface: 'mobile', viewSize, dockedLivePanelBuilder } as const;
  const stage = new PlayerStage(channelFor('radio'), inputs);
  const { player } = stage;
  // Runs even if an expectation fails, so the player is disposed of and later tests find a window
  // of 960 by 540 again.
  onTestFinished(async () => {
    player.dispose();
    await page.viewport(960, 540);
  });
  await resizeWindow(360, 612);
  render(onPage(<PlayerLayout player={player} inputs={player.inputs} />, { surface: 'mobile' }));
  // The only track is an audio one, which is what makes the notice appear.
  await stage.tell({ 'track-list': [{ type: 'audio', id: 1 }], 'time-pos': 1, seeking: false });
  await stage.time.pass(3000);
  player.controls.revealControls();
  const notice = page.getByText('Audio only');
  const loader = page.getByRole('progressbar');
  await expect.element(notice).toBeVisible();
  await stage.tell({ 'paused-for-cache': true });
  await expect.element(loader).toBeVisible();
  await expect.element(loader).toBeInViewport({ ratio: 1 });
  // The notice is hidden but stays in the document while it waits, whereas the loader is really
  // removed afterwards.
  await expect.element(notice).not.toBeVisible();
  await stage.tell({ 'paused-for-cache': false });
  await expect.element(loader).not.toBeInTheDocument();
  await expect.element(notice).toBeVisible();
});
