/*
 * Starts a playback on one of several native players and fetches a result that one of them has
 * kept. Both functions ask the players in the given order over the launcher channel and go on to
 * the next when nobody handles the call. A launch yields a session bound to the channels of the
 * player that answered; a kept result comes back parsed.
 */
import type { StartTimer } from '../../core/environment/timer.ts';
import { MethodChannel } from '../../platform/channels/method_channel.ts';
import type { ChannelHost } from '../../platform/channels/native_calls.ts';
import { ChannelError, NoChannelHandlerError } from '../../platform/host/errors.ts';
import { jsonText } from '../payload/json_text.ts';
import { buildLaunchPayload, type NativeLaunch } from '../payload/launch_payload.ts';
import { NativePlayerSession } from './native_player_session.ts';
import { parsePendingNativeResult, type PendingNativeResult } from './pending_native_result.ts';

export const LAUNCHER_CHANNEL = 'orvy.player.launcher';

/** Hands a playback to the first player that takes it. Fails as the call itself does. */
export async function launchNativePlayer(
  players: readonly ChannelHost[],
  startTimer: StartTimer,
  launch: NativeLaunch,
): Promise<NativePlayerSession> {
  // One id and one payload serve all the players tried. The id is also part of the session's
  // channel names, so both sides must use the same one.
  const sessionId = crypto.randomUUID();
  const payloadJson = jsonText(buildLaunchPayload(sessionId, launch));
  for (const channels of players) {
    try {
      const launcher = new MethodChannel(channels, LAUNCHER_CHANNEL);
      const answer = await launcher.invoke('launch', { sessionId, payloadJson });
      // Another answer is only logged. The session still listens under the id that was sent, not
      // under the one that came back.
      if (answer !== sessionId) {
        const told = typeof answer === 'string' ? answer : 'null';
        console.log(`[Orvy][native_player] launch session mismatch: ${told} vs ${sessionId}`);
      }
      return new NativePlayerSession(channels, sessionId, startTimer);
    } catch (error) {
      // Only a missing handler leads to the next player. An error from a player that did take the
      // call ends the launch, so that a second player isn't started on top of it.
      if (!(error instanceof NoChannelHandlerError)) throw error;
    }
  }
  throw new NoChannelHandlerError('There is no player');
}

/** What a native player has kept since the app was gone. It is given out once. */
export async function consumePendingNativeResult(
  players: readonly ChannelHost[],
): Promise<PendingNativeResult | undefined> {
  for (const channels of players) {
    const kept = await consumeKeptText(channels);
    // An empty text counts as nothing kept, and the next player is asked. The first text found
    // ends the search, and one that can't be parsed makes the whole call fail.
    if (kept) return parsePendingNativeResult(kept);
  }
  return undefined;
}

async function consumeKeptText(channels: ChannelHost): Promise<string | undefined> {
  try {
    const kept = await new MethodChannel(channels, LAUNCHER_CHANNEL).invoke('consumePendingResult');
    return typeof kept === 'string' ? kept : undefined;
  } catch (error) {
    // A player without this method is ordinary and isn't logged. A ChannelError is logged, and
    // neither keeps the next player from being asked.
    if (error instanceof NoChannelHandlerError) return undefined;
    if (!(error instanceof ChannelError)) throw error;
    console.log(`[Orvy][native_player] consumePendingResult failed: ${error.code}`);
    return undefined;
  }
}
