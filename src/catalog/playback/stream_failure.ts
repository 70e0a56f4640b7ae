import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { PlaybackFailureKind } from './playback_failure_kind.ts';
import type { PlaybackRequest } from './playback_request.ts';

/** Why a stream failed, as far as that tells whether it will fail again. */
export const StreamFailureKind = enumeration('StreamFailureKind', [
  ...PlaybackFailureKind.values,
  /** This device reached nobody. */
  'noNetwork',
  /** The server sent something else, such as a page that says how busy it is. */
  'noFilm',
]);
export type StreamFailureKind = ValueOf<typeof StreamFailureKind>;

/** A stream that has failed before another one took its place. */
export interface StreamFailure extends Pick<
  PlaybackRequest,
  'sourceId' | 'url' | 'edition' | 'identity' | 'version'
> {
  /** Not every player tells. */
  readonly kind?: StreamFailureKind;
}
