/*
 * Holds short words shared across the app, as pairs with English first and French second; the
 * functions put a name into both languages unchanged.
 */
import type { Bilingual } from './text_table.ts';

/** Words that stand on buttons and notices everywhere. */
export const commonTexts = {
  add: ['Add', 'Ajouter'],
  back: ['Back', 'Retour'],
  cancel: ['Cancel', 'Annuler'],
  close: ['Close', 'Fermer'],
  details: ['Details', 'Détails'],
  momentAgo: ['a moment ago', 'à l’instant'],
  move: (name: string): Bilingual => [`Move ${name}`, `Déplacer ${name}`],
  // French uses a verb of its own for each direction, so this cannot be made by adding a word to
  // the text of move.
  moveDown: (name: string): Bilingual => [`Move ${name} down`, `Descendre ${name}`],
  moveUp: (name: string): Bilingual => [`Move ${name} up`, `Monter ${name}`],
  remove: (name: string): Bilingual => [`Remove ${name}`, `Retirer ${name}`],
  retry: ['Retry', 'Réessayer'],
} as const;
