import type { EpgGuide } from '../../../core/settings/epg_guide.ts';

/**
 * The stored list with the guides that people see in this order, new ones at its end. More are stored:
 * those of sources that are switched off keep their places, so that they come back as they were.
 */
export function withShownGuides(
  stored: readonly EpgGuide[],
  shown: readonly EpgGuide[],
): readonly EpgGuide[] {
  const left = [...shown];
  const shownIds = new Set(shown.map(({ id }) => id));
  const placed = stored.map((guide) => (shownIds.has(guide.id) ? (left.shift() ?? guide) : guide));
  return [...placed, ...left];
}
