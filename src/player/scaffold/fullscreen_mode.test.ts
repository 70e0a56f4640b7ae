/*
 * Plays a channel and checks that the live page's flag follows the window's own events, not the
 * wish to change it.
 */
import { expect, test, vi } from 'vitest';
import { channelFor, PlayerStage } from '../testing/player_stage.ts';

test('the live page follows the window into full screen and out of it, whoever changes that', async () => {
  const liveFullscreenFlagSetter = vi.fn<(isFullscreen: boolean) => void>();
  const stage = new PlayerStage(channelFor('1.ts'), { liveFullscreenFlagSetter });
  await stage.settle();
  stage.player.fullscreen.toggleFullscreen();
  // The window has been asked, but the flag must stay untouched until enterFullScreen comes.
  expect(stage.window.setFullScreen).toHaveBeenCalledWith(true);
  expect(liveFullscreenFlagSetter).not.toHaveBeenCalled();
  stage.changeWindow('enterFullScreen');
  expect(liveFullscreenFlagSetter).toHaveBeenLastCalledWith(true);
  stage.changeWindow('leaveFullScreen');
  expect(liveFullscreenFlagSetter).toHaveBeenLastCalledWith(false);
});
