/*
 * Picks the one reason to show when no active source has a stream for a title, going by kind,
 * health and index state. The checks are ordered, and the first that fits wins.
 */
import { enumeration, type ValueOf } from '../../../core/enumeration/enumeration.ts';
import { isIndexedKind, SourceKind } from '../../../sources/records/source_kind.ts';
import type { SourceRecord } from '../../../sources/records/source_record.ts';

export const NoStreamReason = enumeration('NoStreamReason', [
  'sourceIndexing',
  'sourceUnhealthy',
  'noMatchM3uOnly',
  'noMatch',
]);
export type NoStreamReason = ValueOf<typeof NoStreamReason>;

type KnownSource = Pick<SourceRecord, 'id' | 'name' | 'type' | 'health' | 'indexState'>;

const UNHEALTHY = new Set(['unhealthy', 'error', 'down']);

/** Why the active sources have nothing of a title. */
export function noStreamReasonOf(active: readonly KnownSource[]): NoStreamReason {
  // Has to come first: every() is true for an empty list, so having no sources at all would
  // otherwise be reported as unhealthy.
  if (active.length === 0) return 'noMatch';
  // One source still being read is enough, even if the others are broken, since its streams may
  // yet turn up.
  if (active.some(isStillIndexing)) return 'sourceIndexing';
  if (active.every(isUnusable)) return 'sourceUnhealthy';
  return active.every(({ type }) => type === SourceKind.m3u) ? 'noMatchM3uOnly' : 'noMatch';
}

export function isUnusable({ health, indexState }: KnownSource): boolean {
  return UNHEALTHY.has(health.toLowerCase()) || indexState === 'empty' || indexState === 'error';
}

function isStillIndexing({ type, indexState }: KnownSource): boolean {
  return isIndexedKind(type) && (indexState === 'syncing' || indexState === 'idle');
}
