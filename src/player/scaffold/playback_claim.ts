import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { PlayerScaffoldState } from './player_scaffold_state.ts';

interface Question {
  readonly request: PlaybackRequest;
  readonly answer: Promise<boolean>;
}

/** The page's leave to play. It is given back as soon as nothing plays: another device may wait for it. */
export class PlaybackClaim {
  /** Without it the page is asked before anything plays; what takes the place of something needn't wait. */
  isHeld = true;
  private asked: Question | undefined;

  constructor(private readonly player: PlayerScaffoldState) {}

  /** A refusal ends the playback. False also when something else was claimed meanwhile. */
  ask(): Promise<boolean> {
    const { request } = this.player;
    if (this.asked?.request !== request) this.asked = this.askPage(request);
    return this.asked.answer;
  }

  /** Something else plays. To the page, another channel of the same source is no other playback. */
  moveOn({ sourceId }: PlaybackRequest): void {
    const { inputs, request } = this.player;
    if (!this.isHeld) return;
    if (request.isLive && request.sourceId === sourceId) inputs.onLiveChannelSwitched(request);
    else void this.ask();
  }

  giveBack(reason: 'ended' | 'idle'): void {
    if (!this.isHeld && !this.asked) return;
    this.isHeld = false;
    this.asked = undefined;
    this.player.inputs.onRest(reason);
  }

  /** For a film that is over, unless something follows by itself. */
  giveBackAtEnd(): void {
    const { engine, isMounted, request, view } = this.player;
    const isOver = engine.state.completed && !request.isLive;
    if (isMounted && isOver && !view.isNavigationBusy) this.giveBack('ended');
  }

  private askPage(request: PlaybackRequest): Question {
    const allowed = this.player.inputs.onRequestChanged(request).then(
      () => true,
      () => false,
    );
    const question: Question = {
      request,
      answer: allowed.then((isAllowed) => this.hearAnswer(question, isAllowed)),
    };
    return question;
  }

  private hearAnswer(question: Question, isAllowed: boolean): boolean {
    const { player } = this;
    // The same request may have been given back and asked for again since.
    if (!player.isMounted || this.asked !== question) return false;
    this.asked = undefined;
    this.isHeld = isAllowed;
    if (!isAllowed) player.failures.yieldToOtherDevice();
    return isAllowed;
  }
}
