import { EpgGuide } from '../../../core/settings/epg_guide.ts';
import { SourceKind } from '../../../sources/records/source_kind.ts';
import type { GuideSource } from './guide_source.ts';

/**
 * The guides in the order in which they are asked for a channel's programmes. A source that has one
 * always has its place, also when the user's list doesn't name it.
 */
export function deriveGuideList(
  sources: readonly GuideSource[],
  stored: readonly EpgGuide[] = [],
): readonly EpgGuide[] {
  const missing = new Set(
    sources
      .toSorted((a, b) => a.sortOrder - b.sortOrder)
      .filter(hasGuide)
      .map(({ id }) => id),
  );
  const taken = new Set<string>();
  const guides = stored.filter(({ id, kind, url = '', sourceId = '' }) => {
    const isUsable = kind === 'custom' ? url.trim() !== '' : missing.has(sourceId);
    if (!isUsable || taken.has(id)) return false;
    taken.add(id);
    missing.delete(sourceId);
    return true;
  });
  return [...guides, ...[...missing].map((id) => EpgGuide.sourceOwn(id))];
}

function hasGuide({ type, epgUrl = '' }: GuideSource): boolean {
  return type === SourceKind.xtream || (type === SourceKind.m3u && epgUrl !== '');
}
