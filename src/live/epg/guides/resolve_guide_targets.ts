/*
 * Turns the user's guide list into download targets, leaving out guides that are switched off or
 * have no usable address. A custom guide brings its own address, another takes that of its source.
 */
import type { EpgGuide } from '../../../core/settings/epg_guide.ts';
import { Address } from '../../../platform/address/address.ts';
import type { EpgGuideTarget } from './epg_guide_target.ts';
import { type GuideSource, guideUrlOfSource } from './guide_source.ts';

/** The guides that are to be downloaded, in their order. */
export function resolveGuideTargets(
  guides: readonly EpgGuide[],
  sources: readonly GuideSource[],
): readonly EpgGuideTarget[] {
  // A guide whose source isn't among these finds nothing here, and falls out in the last filter.
  const sourcesById = new Map(sources.map((source) => [source.id, source]));
  return guides
    .filter(({ enabled }) => enabled)
    .map((guide) =>
      guide.kind === 'custom'
        ? targetOfAddress(guide)
        : targetOfSource(guide, sourcesById.get(guide.sourceId ?? '')),
    )
    .filter((target) => target !== undefined);
}

function targetOfAddress({ id, url = '', label }: EpgGuide): EpgGuideTarget | undefined {
  const address = Address.parse(url.trim());
  // Text without a scheme gives no target. The host stands in only for an absent label, not for an
  // empty one.
  return address?.scheme ? { id, url: address, label: label ?? address.host } : undefined;
}

function targetOfSource(
  { id }: EpgGuide,
  source: GuideSource | undefined,
): EpgGuideTarget | undefined {
  const url = source && guideUrlOfSource(source);
  return url && { id, url, sourceId: source.id, label: source.name };
}
