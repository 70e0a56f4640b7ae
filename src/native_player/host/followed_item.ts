import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import type { PlaybackFailureKind } from '../../catalog/playback/playback_failure_kind.ts';
import {
  LONGEST_NOTICE_MS,
  type PlaybackProgress,
} from '../../catalog/playback/playback_progress.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { StreamFailureKind } from '../../catalog/playback/stream_failure.ts';
import { progressSaveDue } from '../../player/scaffold/progress/progress_save_due.ts';
import type { NativePlayerState } from '../protocol/native_player_event.ts';
import type { NativePlayerResult } from '../protocol/native_player_result.ts';
import type { NativePlayerHostInputs } from './native_player_host_inputs.ts';

/** Where a native player stands in a film. Times are milliseconds. */
interface Place {
  readonly position: number;
  readonly duration?: number;
  /** How often the viewer went back in it. */
  readonly rewinds: number;
}

/** What a native player plays now, and what the app is told of it. */
export class FollowedItem {
  /** The streams that have failed before the present one, as they played, by their candidate ids. */
  readonly failed = new Map<string | undefined, PlaybackRequest>();
  private hasStarted = false;
  private isFailureHandled = false;
  private lastSave = { position: 0, time: -Infinity };
  private rewindsSeen = 0;
  private wentBackTo: number | undefined;

  constructor(
    public request: PlaybackRequest,
    readonly alternates: readonly StreamCandidate[],
    private readonly inputs: () => Pick<NativePlayerHostInputs, 'now' | 'onProgress' | 'onFailure'>,
  ) {}

  /** Where the viewer was when it was told last. */
  get place(): number | undefined {
    return this.lastSave.position || this.request.resumePosition;
  }

  /** Another stream plays in place of one that has failed. */
  playInstead(next: PlaybackRequest, kind: StreamFailureKind | undefined): void {
    this.failed.set(this.request.candidateId, this.request);
    this.request = PlaybackRequest.insteadOf(this.request, next, kind);
  }

  /** The viewer chose another stream, or tries one once more. */
  playAnew(request: PlaybackRequest): void {
    this.failed.clear();
    this.request = request;
  }

  changeState(state: NativePlayerState): void {
    if (state === 'buffering' || state === 'playing') this.isFailureHandled = false;
    if (state === 'playing') this.hasStarted = true;
  }

  /** Only what never played has failed to play; and of a row of errors one counts. */
  fail(kind: PlaybackFailureKind): void {
    if (this.isFailureHandled) return;
    this.isFailureHandled = true;
    if (!this.hasStarted) this.inputs().onFailure(this.request, kind);
    this.hasStarted = false;
  }

  /** Now and then, or at once when the viewer went back. */
  keepPlace({ position, duration, rewinds }: Place): void {
    if (this.request.isLive) return;
    const now = this.inputs().now().getTime();
    const rewound = rewinds > this.rewindsSeen;
    if (!progressSaveDue(this.lastSave, now, position, rewound)) return;
    this.lastSave = { position, time: now };
    this.rewindsSeen = Math.max(rewinds, this.rewindsSeen);
    this.tell({ position, duration, completed: false, rewound });
  }

  end({ lastPosition, duration, completed, rewinds }: NativePlayerResult): void {
    const rewound = rewinds > this.rewindsSeen;
    this.tell({ position: lastPosition, duration, completed, rewound });
  }

  tell(progress: PlaybackProgress): void {
    const { request } = this;
    // A title that goes on from there is no notice, also when it ends before the place of before.
    if (progress.rewound && progress.position > LONGEST_NOTICE_MS) {
      this.wentBackTo = progress.position;
    }
    const resumePosition = this.wentBackTo ?? request.resumePosition;
    this.inputs().onProgress({ ...request, resumePosition }, progress);
  }
}
