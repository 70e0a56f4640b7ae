import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';

/** Why a playback failed, as far as a viewer can do something about it. */
export const PlaybackFailureKind = enumeration('PlaybackFailureKind', {
  unreachable: 'unreachable',
  refused: 'refused',
  gone: 'gone',
  unsupportedFormat: 'unsupported',
  interrupted: 'interrupted',
  unknown: 'unknown',
});
export type PlaybackFailureKind = ValueOf<typeof PlaybackFailureKind>;
