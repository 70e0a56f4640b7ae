/*
 * Checks what is left of the current playback once the page around a player is gone. The shell is
 * drawn over a real provider container and taken away again: its own playback must be cleared, and
 * one that began meanwhile must stay.
 */
import { beforeEach, expect, test } from 'vitest';
import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import type { Host } from '../../platform/host/host.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { ProviderScope } from '../../platform/providers/react.tsx';
import { testRoot } from '../../platform/testing/test_root.ts';
import { requestFor } from '../testing/player_stage.ts';
import { InAppPlayerShell } from './in_app_player_shell.tsx';

const { render } = testRoot();
const own = requestFor('own.mkv');
const next = requestFor('next.mkv');

let providers: ProviderContainer;

// A new container per case, so that no playback is carried over from the one before.
beforeEach(() => {
  const host = { listen: () => () => undefined } as unknown as Host;
  providers = new ProviderContainer({ overrides: [overrideValue(hostProvider, host)] });
});

test.each([
  ['its own playback ends with it', own, undefined],
  ['another one, that began on the way out, goes on', next, next],
])('when the page of a player goes, %s', async (_name, playing, left) => {
  const current = providers.read(currentPlaybackProvider.notifier);
  current.open(own);
  render(
    <ProviderScope container={providers}>
      <InAppPlayerShell request={own}>Player</InAppPlayerShell>
    </ProviderScope>,
  );
  // The shell must be mounted first, since the cleanup on its removal is what is tested.
  await expect.poll(() => document.body.textContent).toContain('Player');
  current.open(playing);
  render(null);
  // The shell clears up a frame after it goes; read at once, the playback would still be there in
  // both cases.
  await new Promise<void>((resolve) => {
    afterNextFrame(resolve);
  });
  expect(providers.read(currentPlaybackProvider)).toBe(left);
});
