import { classifySourceError } from '../../core/errors/classify_source_error.ts';
import type { SourceKind } from '../records/source_kind.ts';

/** Some addresses are personal links: there are no other credentials to refuse. */
const MEANINGS: Readonly<Record<SourceKind, Readonly<Record<string, string>>>> = {
  m3u: { AUTH_FAILED: 'LINK_REJECTED', NOT_FOUND: 'LINK_REJECTED' },
  // Too many people ask an addon at once: no playback on another device is to blame.
  stremio: { AUTH_FAILED: 'LINK_REJECTED', CONNECTION_LIMIT: 'SERVER_ERROR' },
};

/** The code to store and show for a source of this kind. */
export function sourceErrorCodeFor(error: unknown, kind: SourceKind): string {
  const code = classifySourceError(error);
  return MEANINGS[kind]?.[code] ?? code;
}
