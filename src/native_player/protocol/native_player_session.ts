/*
 * Holds the app's side of one native playback over three channels named after its id: one for
 * calls to the player, one for the player's live questions, one for its events. The constructor
 * starts to listen at once, and each message either completes the result or goes out through
 * events. Live questions are answered only after bindCallbacks. The result settles once, by the
 * player's own message or by the end of the event stream, whichever comes first. cancel ends both
 * the answering and the listening.
 */
import type { StartTimer } from '../../core/environment/timer.ts';
import { EventChannel } from '../../platform/channels/event_channel.ts';
import { MethodChannel } from '../../platform/channels/method_channel.ts';
import type { ChannelHost } from '../../platform/channels/native_calls.ts';
import { ChannelError, NoChannelHandlerError } from '../../platform/host/errors.ts';
import type { PlainData } from '../../platform/host/plain_data.ts';
import { throwLater } from '../../platform/host/throw_later.ts';
import { isJsonObject } from '../../platform/json/json_object.ts';
import { Broadcast } from '../../platform/streams/broadcast.ts';
import { handleLiveCall } from './live_calls.ts';
import type { NativePlayerCallbacks } from './native_player_callbacks.ts';
import {
  type NativePlayerEvent,
  type NativePositionReport,
  readNativePlayerEvent,
  readNativePositionReport,
} from './native_player_event.ts';
import { type NativePlayerResult, readNativePlayerResult } from './native_player_result.ts';

/**
 * Each failed try is followed by a wait, the last one too: 5 tries at 400 ms give up after about
 * 2000 ms.
 */
const MAX_TRIES = 5;
const NEXT_TRY_MS = 400;

/**
 * Stands in when the event stream ends and no result was told. It has no epoch, so it belongs to
 * whatever the app believes to be playing.
 */
const CLOSED: NativePlayerResult = {
  reason: 'userClosed',
  lastPosition: 0,
  completed: false,
  failedCandidateIds: [],
  rewinds: 0,
};

/** What the card says that announces the next episode. */
export interface NativeUpNextInfo {
  readonly label: string;
  readonly title?: string;
  readonly stillUrl?: string;
}

/** One playback of a native player, over the channels that both have for it alone. */
export class NativePlayerSession {
  readonly events = new Broadcast<NativePlayerEvent>();
  /**
   * Must be declared before result. Fields are set in order and a promise runs its function at
   * once, so in the other order this empty function would overwrite the real resolve and the
   * result would never settle.
   */
  private complete: (result: NativePlayerResult) => void = () => undefined;
  /** The first one that the native player tells counts. */
  readonly result = new Promise<NativePlayerResult>((resolve) => {
    this.complete = resolve;
  });
  private readonly calls: MethodChannel;
  private readonly liveCalls: MethodChannel;
  private readonly stopListening: () => void;
  /**
   * Does nothing until callbacks are bound, so cancel can call it without a check.
   */
  private stopAnswering = (): void => undefined;

  constructor(
    channels: ChannelHost,
    id: string,
    private readonly startTimer: StartTimer,
  ) {
    const name = `orvy.player.session/${id}`;
    this.calls = new MethodChannel(channels, name);
    this.liveCalls = new MethodChannel(channels, `${name}/live`);
    // Listening starts before the caller has the session. An end of the stream that follows a
    // result changes nothing, because a promise settles only once.
    this.stopListening = new EventChannel(channels, `${name}/events`).listen({
      onValue: (message) => this.hear(message),
      onError: (error) => console.log(`[Orvy][native_player] event stream error: ${String(error)}`),
      onEnd: () => this.complete(CLOSED),
    });
  }

  /** From now on the native player may ask. */
  bindCallbacks(callbacks: NativePlayerCallbacks): void {
    this.stopAnswering = this.liveCalls.setHandler((method, argument) =>
      handleLiveCall(callbacks, method, argument),
    );
  }

  /**
   * Answers stop first, so the player can't ask a playback that is being ended. Listening goes on
   * until the call is done, which lets a result sent meanwhile still count, and the finally block
   * ends it even when the call fails.
   */
  async cancel(): Promise<void> {
    this.stopAnswering();
    try {
      await this.calls.invoke('cancel');
    } catch (error) {
      if (error instanceof NoChannelHandlerError) {
        console.log('[Orvy][native_player] cancel dropped: channel not up');
      } else if (error instanceof ChannelError) {
        console.log(`[Orvy][native_player] cancel failed: ${error.code} ${error.message}`);
      } else {
        throw error;
      }
    } finally {
      this.stopListening();
    }
  }

  /** Patient: the native player may still be starting. */
  async setUpNext({ label, title, stillUrl }: NativeUpNextInfo): Promise<void> {
    // An empty title is sent, but an empty stillUrl is left out like a missing one: spreading an
    // empty text or false adds no member.
    const card = { label, ...(title !== undefined && { title }), ...(stillUrl && { stillUrl }) };
    for (let tries = 0; tries < MAX_TRIES; tries++) {
      try {
        await this.calls.invoke('setUpNext', card);
        return;
      } catch (error) {
        // A ChannelError ends the tries at once. Only a missing handler is waited for, since that
        // may change while the player starts.
        if (error instanceof ChannelError) {
          console.log(`[Orvy][native_player] setUpNext failed: ${error.code} ${error.message}`);
          return;
        }
        if (!(error instanceof NoChannelHandlerError)) throw error;
        await new Promise<void>((resolve) => void this.startTimer(NEXT_TRY_MS, resolve));
      }
    }
    console.log('[Orvy][native_player] setUpNext dropped: channel never came up');
  }

  /**
   * Undefined covers both a player that has no handler and one that reports a ChannelError; only
   * the second is logged. Other errors reach the caller.
   */
  async queryPosition(): Promise<NativePositionReport | undefined> {
    try {
      return readNativePositionReport(await this.calls.invoke('position'));
    } catch (error) {
      if (error instanceof NoChannelHandlerError) return undefined;
      if (!(error instanceof ChannelError)) throw error;
      console.log(`[Orvy][native_player] position failed: ${error.code}`);
      return undefined;
    }
  }

  /** An unreadable message is lost; those after it still count. */
  private hear(message: PlainData): void {
    if (!isJsonObject(message)) return;
    try {
      this.take(message);
    } catch (error) {
      // Passed on outside this callback, so one bad message doesn't disturb the event channel's
      // delivery.
      throwLater(error);
    }
  }

  private take(message: Readonly<Record<string, unknown>>): void {
    if (message['type'] === 'result') {
      // The result is settled before "closed" goes out, so a listener that awaits it on that event
      // doesn't wait for anything more. The message itself is not sent on as an event.
      this.complete(readNativePlayerResult(message));
      this.events.send({ type: 'closed' });
      return;
    }
    const event = readNativePlayerEvent(message);
    if (event) this.events.send(event);
    else console.log(`[Orvy][native_player] unknown event type=${printed(message['type'])}`);
  }
}

/**
 * Keeps the log line short: a type that is missing, a number or an object is all printed as null.
 */
function printed(type: unknown): string {
  return typeof type === 'string' ? type : 'null';
}
