/*
 * Gives the wording for hiding, showing and ordering channel groups, as pairs with English first
 * and French second. Two functions put in counts, without thousands separators.
 */
import type { Bilingual } from './text_table.ts';

/** Where people hide, show and order the groups of their channels. */
export const liveGroupTexts = {
  manager: ['Live groups', 'Groupes live'],
  managerHint: [
    'Hide or show groups to simplify navigation.',
    'Masque ou affiche des groupes pour alléger la navigation.',
  ],
  page: ['Live groups', 'Groupes Live'],
  pageHint: [
    'Show, hide and reorder your live channel groups.',
    'Affiche, masque et réordonne tes groupes de chaînes Live.',
  ],
  none: [
    'Add a live source to manage its channel groups.',
    'Ajoute une source Live pour gérer ses groupes de chaînes.',
  ],
  search: ['Search for a group…', 'Rechercher un groupe…'],
  // The first number is the part, the second the whole: 3 and 12 give "3 of 12 shown".
  shown: (shown: number, total: number): Bilingual => [
    `${shown} of ${total} shown`,
    `${shown} affichés sur ${total}`,
  ],
  showAll: ['Show all', 'Tout afficher'],
  hideAll: ['Hide all', 'Tout masquer'],
  hideEvery: ['Hide every group?', 'Masquer tous les groupes ?'],
  // The sentence quotes the label of showAll in each language. If that label is renamed, both
  // quotations must change with it, or people will look for a button that is not there.
  hideEveryHint: (count: number): Bilingual => [
    `All ${count} groups of this source disappear from Live. You can bring them back with "Show all".`,
    `Les ${count} groupes de cette source disparaissent du Live. Tu peux les rétablir avec « Tout afficher ».`,
  ],
} as const;
