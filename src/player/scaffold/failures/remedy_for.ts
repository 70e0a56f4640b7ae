import type { PlaybackFailureKind } from '../../../catalog/playback/playback_failure_kind.ts';
import type { MediaFailureCode, MediaHindrance } from '../../../platform/host/media.ts';

/** Many panels count a closed stream for some seconds; some lock out who asks too often. */
const REFUSED_DELAYS_MS = [2000, 4000];

const NO_NETWORK_DELAY_MS = 2000;

/** No decoder can help against these. */
const SERVER_KINDS = new Set<PlaybackFailureKind>(['unreachable', 'refused', 'gone']);

export type FailureCause =
  | MediaFailureCode
  | MediaHindrance
  /** What has played can't be opened again, because this device reaches nobody. */
  | 'NO_NETWORK'
  /** The engine says nothing, or shows nothing. */
  | 'SILENCE'
  /** Whoever noticed it knows that this stream can't go on. */
  | 'HOPELESS';

export interface PlaybackFailure {
  readonly cause: FailureCause;
  readonly kind: PlaybackFailureKind;
  readonly isLive: boolean;
}

export interface Tried {
  /** The film was opened anew at its place, and hasn't played on since. */
  readonly placeAgain: boolean;
  /** Openings that were refused, of this title and lately. */
  readonly refusals: number;
  /** The network was waited for as long as anybody would. */
  readonly network: boolean;
  /** An engine that failed was replaced by one that decodes in software. */
  readonly newEngine: boolean;
  /** Software decodes, whoever chose that. */
  readonly software: boolean;
  /** No other source can be asked for. */
  readonly allSources: boolean;
}

export type Remedy =
  /** The same stream, with the decoder that it has. */
  | { readonly next: 'again'; readonly delayMs: number }
  | { readonly next: 'in software' | 'next source' | 'show it' }
  /** It may pass by itself. */
  | { readonly next: 'wait' }
  /** The film goes on all the same. */
  | { readonly next: 'nothing' };

/** What to do about a failure, after what was tried so far. */
export function remedyFor({ cause, kind, isLive }: PlaybackFailure, tried: Tried): Remedy {
  const lastResort: Remedy = { next: tried.allSources ? 'show it' : 'next source' };
  const refusedDelayMs = REFUSED_DELAYS_MS[tried.refusals];
  switch (cause) {
    case 'DISK_FULL':
    case 'SEEK_REFUSED':
      return tried.placeAgain ? { next: 'nothing' } : { next: 'again', delayMs: 0 };
    case 'PLACE_MISSED':
    case 'BROKEN_OFF':
      return tried.placeAgain ? lastResort : { next: 'again', delayMs: 0 };
    case 'NO_NETWORK':
      // No other source would answer either.
      return tried.network ? lastResort : { next: 'again', delayMs: NO_NETWORK_DELAY_MS };
    case 'HOPELESS':
      return lastResort;
    case 'OPEN_FAILED':
      if (kind !== 'refused') break;
      return refusedDelayMs === undefined ? lastResort : { next: 'again', delayMs: refusedDelayMs };
    case 'ENGINE_FAILED':
      // Whoever decodes: a new engine may do better.
      if (!tried.newEngine) return { next: 'in software' };
      break;
    case 'NO_MEDIA':
    case 'SILENCE':
      break;
  }
  if (!SERVER_KINDS.has(kind) && !tried.software) return { next: 'in software' };
  return isLive || kind === 'unknown' ? { next: 'wait' } : lastResort;
}
