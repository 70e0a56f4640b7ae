/*
 * Answers the app's launcher calls inside the page, so that the app can use this player like a
 * native one. A launch arrives over the channels and becomes a session, which the interface learns
 * of through listeners. A session asks to be closed through a callback, and its closing is kept as
 * a promise. At most one session is current, and show() is the one place that changes it.
 */
import { clockProvider } from '../../core/environment/clock.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import type { ChannelHost } from '../../platform/channels/native_calls.ts';
import { createPageChannels } from '../../platform/channels/page_channels.ts';
import type { PlainData } from '../../platform/host/plain_data.ts';
import { isJsonObject, requiredText } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { LAUNCHER_CHANNEL } from '../protocol/launch_native_player.ts';
import { KeptResult } from './session/kept_result.ts';
import { type SessionServices, TvSession } from './session/tv_session.ts';

/** Our own player for TVs that bring none. For the app it is one of the platform's parts. */
export class TvPlayer {
  readonly channels: ChannelHost;
  session: TvSession | undefined;
  /** Accounts often allow one stream: the next one opens when this has ended. */
  lastClosing: Promise<void> = Promise.resolve();
  private readonly services: SessionServices;
  private readonly listeners = new Set<() => void>();

  constructor(services: Omit<SessionServices, 'native'>) {
    const { app, native } = createPageChannels();
    this.channels = app;
    this.services = { ...services, native };
    native.handleMethods(LAUNCHER_CHANNEL, (method, argument) => {
      if (method === 'launch') return this.launch(argument);
      // That of a session that still runs is still to come.
      if (method === 'consumePendingResult' && !this.session) return this.services.kept.take();
      // Also the answer to a question for the pending result while a session runs.
      return null;
    });
  }

  /** For the back key; false when nothing plays here. */
  goBack(): boolean {
    this.session?.goBack();
    return this.session !== undefined;
  }

  readonly listen = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  private launch(argument: PlainData): string {
    if (!isJsonObject(argument)) throw new TypeError('A launch names its session');
    // Both texts are read before the running session is ended, so a launch that is refused here
    // leaves it alone.
    const id = requiredText(argument, 'sessionId');
    const payload = requiredText(argument, 'payloadJson');
    this.session?.end();
    // The callback names the session that is just being made, so it may run only after the
    // constructor has returned.
    const session = new TvSession(id, payload, this.services, () => this.close(session));
    this.show(session);
    return id;
  }

  private close(session: TvSession): void {
    // A session that has been replaced may still ask to be closed. That must not remove its
    // successor.
    if (this.session !== session) return;
    // Set before the listeners run, so that whoever reacts to the missing session finds the right
    // promise to wait for.
    this.lastClosing = session.close();
    this.show(undefined);
  }

  private show(session: TvSession | undefined): void {
    // Changed first, because listeners get no argument and have to read the session themselves.
    this.session = session;
    for (const listener of this.listeners) listener();
  }
}

export const tvPlayerProvider = provider(
  (ref) =>
    new TvPlayer({
      now: ref.watch(clockProvider),
      startTimer: ref.watch(timerProvider),
      kept: new KeptResult(ref.watch(keyValueStoreProvider)),
    }),
);
