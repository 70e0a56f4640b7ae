import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { PlaybackFailureKind } from './playback_failure_kind.ts';
import type { PlaybackRequest } from './playback_request.ts';

/** Why a stream failed, as far as that tells whether it will fail again. */
export const StreamFailureKind = enumeration('StreamFailureKind', [
  ...PlaybackFailureKind.values,
  /** This device reached nobody. */
  'noNetwork',
  /** People waited for a server that gave no answer at all. */
  'silent',
  /** The server sent something else, such as a page that says how busy it is. */
  'noFilm',
]);
export type StreamFailureKind = ValueOf<typeof StreamFailureKind>;

interface FailureMeaning {
  /** What may fail as well: the file alone, its version of a series, too, or all that lies on its server. */
  readonly blames?: 'file' | 'version' | 'server' | 'account';
  /** It may be over in minutes. */
  readonly isOutage?: boolean;
}

export const FAILURE_MEANINGS: Readonly<Record<StreamFailureKind, FailureMeaning>> = {
  gone: { blames: 'file' },
  interrupted: { blames: 'file', isOutage: true },
  unsupportedFormat: { blames: 'version' },
  unknown: { blames: 'version' },
  unreachable: { blames: 'server', isOutage: true },
  silent: { blames: 'server', isOutage: true },
  noFilm: { blames: 'server', isOutage: true },
  // It may be in use elsewhere, which is no fault of the stream.
  refused: { blames: 'account' },
  noNetwork: {},
};

/** A stream that has failed before another one took its place. */
export interface StreamFailure extends Pick<
  PlaybackRequest,
  'sourceId' | 'url' | 'edition' | 'identity' | 'version'
> {
  /** Not every player tells. */
  readonly kind?: StreamFailureKind;
}
