/*
 * Gives the wording as pairs, English first, then French; entries with a changing part are
 * functions that build the pair per call.
 */
import type { Bilingual } from './text_table.ts';

/** The button that plays a film or a series from its page. */
export const playTexts = {
  play: ['Play', 'Lecture'],
  playEpisode: (code: string): Bilingual => [`Play ${code}`, `Lire ${code}`],
  resume: ['Resume', 'Reprendre'],
  resumeEpisode: (code: string): Bilingual => [`Resume ${code}`, `Reprendre ${code}`],
  searchSources: ['Search my sources', 'Chercher dans mes sources'],
  notFoundAutomatically: ['Not found automatically.', 'Pas trouvé automatiquement.'],
  nothingAvailable: ['No sources available', 'Aucune source disponible'],
  noSource: ['No source configured', 'Aucune source configurée'],
  // Both halves match because the noun is spelled alike: 3 gives "3 sources" twice.
  sourceCount: (count: number): Bilingual => [`${count} sources`, `${count} sources`],
} as const;
