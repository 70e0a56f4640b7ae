import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import type { PlaybackFailureKind } from './playback_failure_kind.ts';
import type { PlaybackRequest } from './playback_request.ts';

/**
 * What a failure tells: nothing of the stream, that this file can't be played, or that nothing like it can. Of an edition
 * that may be to blame only its next failure tells that.
 */
export const StreamBlame = enumeration('StreamBlame', [
  'nothing',
  'file',
  'maybeEdition',
  'edition',
]);
export type StreamBlame = ValueOf<typeof StreamBlame>;

/** A stream that has failed before another one took its place. */
export interface StreamFailure extends Pick<PlaybackRequest, 'sourceId' | 'url' | 'edition'> {
  readonly blame: StreamBlame;
}

/** An account that is in use elsewhere is no fault of the stream. */
export function blameFor(kind: PlaybackFailureKind): StreamBlame {
  if (kind === 'refused') return 'nothing';
  // A panel that begins anew, or is slow for once, has the next episode again.
  if (kind === 'unreachable') return 'maybeEdition';
  return kind === 'gone' || kind === 'interrupted' ? 'file' : 'edition';
}
