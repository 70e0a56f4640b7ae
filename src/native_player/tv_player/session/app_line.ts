/*
 * Carries the talk between a player session and the app: calls from the app go to `answer`, events
 * go out through `tell`, and `ask` puts questions to the app. Events told before the app listens
 * are kept and sent in order once it does.
 */
import type { MethodHandler } from '../../../platform/channels/native_calls.ts';
import type { EventSink, NativeSide } from '../../../platform/channels/page_channels.ts';
import type { PlainData } from '../../../platform/host/plain_data.ts';

/** The channels of one session, seen from the player. */
export class AppLine {
  private app: EventSink | undefined;
  /** Told before the app listened. */
  private untold: PlainData[] = [];
  private readonly name: string;
  private readonly ends: readonly (() => void)[];

  constructor(
    private readonly native: NativeSide,
    sessionId: string,
    answer: MethodHandler,
  ) {
    // A session "7" thus uses `orvy.player.session/7` for calls, the same with `/events` for
    // events and with `/live` for questions.
    this.name = `orvy.player.session/${sessionId}`;
    this.ends = [
      native.handleMethods(this.name, answer),
      native.handleStream(`${this.name}/events`, (app) => {
        // The kept events go out at once, before any later `tell` can run, so the app gets them in
        // the order they were told.
        this.app = app;
        for (const event of this.untold) app.send(event);
        this.untold = [];
        return () => undefined;
      }),
    ];
  }

  tell(type: string, details: Readonly<Record<string, PlainData | undefined>> = {}): void {
    const event = { type, ...details };
    if (this.app) this.app.send(event);
    else this.untold.push(event);
  }

  ask(method: string, argument: PlainData): Promise<PlainData> {
    return this.native.callApp(`${this.name}/live`, method, argument);
  }

  /**
   * Takes back both handlers registered in the constructor.
   */
  end(): void {
    for (const end of this.ends) end();
  }
}
