/*
 * Pins down what `enumeration` promises, with samples from the list form and the record form, and
 * checks `scopeOf` along the way.
 */
import { expect, test } from 'vitest';
import { SyncEntity, scopeOf } from './account.ts';
import { AppSurface } from './app.ts';
import { NextEpisodeTiming, PlaybackFailureKind, PlayerDecoderPreference } from './player.ts';

test('a stored text is read back exactly, anything else gives the fallback', () => {
  expect(PlayerDecoderPreference.fromText('forceHardware', 'auto')).toBe('forceHardware');
  // Case matters: the same letters in capitals are another text.
  expect(PlayerDecoderPreference.fromText('FORCEHARDWARE', 'auto')).toBe('auto');
  expect(NextEpisodeTiming.fromText('before_end')).toBe('beforeEnd');
  // No value has this text, so the fallback is the answer.
  expect(PlaybackFailureKind.fromText('validation', 'unknown')).toBe('unknown');
  // The text is shorter than the name it stands for.
  expect(PlaybackFailureKind.fromText('unsupported', 'unknown')).toBe('unsupportedFormat');
  // Without a fallback, a missing text gives undefined instead of throwing.
  expect(AppSurface.fromText(undefined)).toBeUndefined();
});

test('values keep their order, their wire text, their scope and their printed name', () => {
  expect(AppSurface.values).toEqual(['mobile', 'desktop', 'tv']);
  expect(AppSurface.print('tv')).toBe('AppSurface.tv');
  expect([SyncEntity.textOf('liveGroup'), scopeOf('liveGroup')]).toEqual(['live_group', 'profile']);
  expect([SyncEntity.textOf('accountFlag'), scopeOf('accountFlag')]).toEqual([
    'account_flag',
    'account',
  ]);
});
