import { useState } from 'react';
import type { ScoredSearchItem } from '../../catalog/search/source_availability.ts';

/**
 * A key for the card of each result. It stays when the film database names what a source has, and when a
 * source turns out to have a title: a card that is built anew loses the focus.
 */
export function useCardKeys(found: readonly ScoredSearchItem[]): readonly number[] {
  const [cards] = useState(() => new Map<string, number>());
  const taken = new Set<number>();
  return found.map((result) => {
    const names = namesOf(result);
    const known = names.flatMap((name) => cards.get(name) ?? []).find((card) => !taken.has(card));
    const card = known ?? Math.max(0, ...cards.values()) + 1;
    for (const name of names) cards.set(name, card);
    taken.add(card);
    return card;
  });
}

function namesOf({ item, entryIds }: ScoredSearchItem): readonly string[] {
  return [item.key, ...entryIds.map((id) => `local:${id}`)];
}
