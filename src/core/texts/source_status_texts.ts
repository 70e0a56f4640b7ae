/*
 * Pairs of English and French wording for a source's state; entries that contain a number are
 * functions, which build the pair from a count.
 */
import type { Bilingual } from './text_table.ts';

/** How a source is doing, in few words. */
export const sourceStatusTexts = {
  nothingToPlay: ['Nothing to play', 'Rien à lire'],
  outOfDate: ['Out of date', 'Pas à jour'],
  unreadable: ["Couldn't be read", 'Lecture impossible'],
  needLook: ['Need a look', 'À vérifier'],
  sourcesNeedLook: (count: number): Bilingual => [
    `${count} sources need a look`,
    `${count} sources à vérifier`,
  ],
  sourceCount: (count: number): Bilingual => {
    // Zero gets words of its own instead of "0 sources"; 3 gives "3 sources".
    if (count === 0) return ['No source yet', 'Aucune source'];
    return count === 1 ? ['1 source', '1 source'] : [`${count} sources`, `${count} sources`];
  },
} as const;
