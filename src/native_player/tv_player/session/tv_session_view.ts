import type { UpNextCardInfo } from '../../../player/scaffold/episodes/up_next_card_info.ts';

/** What is shown besides the player itself. */
export interface TvSessionView {
  /** The stream that plays. */
  readonly candidateId: string | undefined;
  /** The next episode, as the app announces it. */
  readonly announcedEpisode: UpNextCardInfo | undefined;
  /** For a moment. */
  readonly notice: string | undefined;
  /** The episode is over, and the viewer decides what follows. */
  readonly hasEnded: boolean;
  /** The next press of the back key ends the playback. */
  readonly isLeaving: boolean;
}
