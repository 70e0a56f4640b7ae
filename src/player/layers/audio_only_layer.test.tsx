import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { testRoot } from '../../platform/testing/test_root.ts';
import { PlayerLayout } from '../layout/player_layout.tsx';
import { channelFor, PlayerStage } from '../testing/player_stage.ts';

const { render } = testRoot();

test('while a radio station stalls, the loader takes the place of "Audio only", which comes back', async () => {
  const stage = new PlayerStage(channelFor('radio'));
  const { player } = stage;
  onTestFinished(() => player.dispose());
  render(onPage(<PlayerLayout player={player} inputs={player.inputs} />, { surface: 'desktop' }));
  await stage.tell({ 'track-list': [{ type: 'audio', id: 1 }], 'time-pos': 1, seeking: false });
  await stage.time.pass(3000);
  const notice = page.getByText('Audio only');
  const loader = page.getByTestId('player:layer:loading');
  await expect.element(notice).toBeVisible();
  await stage.tell({ 'paused-for-cache': true });
  await expect.element(loader).toBeVisible();
  await expect.element(notice).not.toBeVisible();
  await stage.tell({ 'paused-for-cache': false });
  await expect.element(loader).not.toBeInTheDocument();
  await expect.element(notice).toBeVisible();
});
