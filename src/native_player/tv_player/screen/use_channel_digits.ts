/*
 * Lets a screen without a full player take channel numbers, by running the player's own
 * ChannelNumberEntry with just the parts it needs. Its digits go into React state, and a finished
 * number goes to `onNumber`.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { NamedTimers } from '../../../core/environment/named_timers.ts';
import { timerProvider } from '../../../core/environment/timer.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { ChannelNumberEntry } from '../../../player/scaffold/live/channel_number_entry.ts';

/** The digits typed so far, and what takes another one. */
export function useChannelDigits(
  request: Pick<PlaybackRequest, 'isLive'>,
  onNumber: (number: number) => void,
): readonly [string, (digit: number) => void] {
  const [digits, setDigits] = useState('');
  const startTimer = useProvider(timerProvider);
  const entry = useRef<ChannelNumberEntry>(undefined);
  // Calls the latest `onNumber` without being a dependency of the effect. Otherwise a new callback
  // in each render would replace the entry while digits are being typed.
  const tune = useEffectEvent(onNumber);
  useEffect(() => {
    const timers = new NamedTimers<'digits'>(startTimer);
    entry.current = new ChannelNumberEntry({
      request,
      timers,
      channels: { zapToChannelNumber: async (number) => tune(number) },
      show: ({ channelDigits }) => setDigits(channelDigits),
    });
    // Keeps a pending timer from tuning after the unmount. It also runs when `request` changes, so
    // callers should pass the same object from render to render.
    return () => timers.cancelAll();
  }, [request, startTimer]);
  return [digits, (digit) => entry.current?.enterChannelDigit(digit)];
}
