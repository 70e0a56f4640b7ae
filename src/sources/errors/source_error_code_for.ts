import { classifySourceError } from '../../core/errors/classify_source_error.ts';
import { SourceKind } from '../records/source_kind.ts';

/** The code to store and show for a source of this kind. */
export function sourceErrorCodeFor(error: unknown, kind: SourceKind): string {
  const code = classifySourceError(error);
  // The address of a playlist is a personal link: there are no other credentials to refuse.
  const isLinkRefused = code === 'AUTH_FAILED' || code === 'NOT_FOUND';
  return kind === SourceKind.m3u && isLinkRefused ? 'LINK_REJECTED' : code;
}
