/*
 * Holds the wording for matching a title to streams, for the search while it runs, and for the
 * cases where it yields nothing. Each entry is a pair with English first and French second, or a
 * function that returns such a pair. The order matters, because lookupOrvyL10n picks the language
 * by position. Swapping the two would compile and show the wrong language.
 */
import type { Bilingual } from './text_table.ts';

/** What is said of the streams that a title has, and of looking for them. */
export const candidateTexts = {
  uncertainMatch: ['Uncertain match', 'Correspondance incertaine'],
  // The number is printed as it comes, without scaling or rounding: 87 gives "Match 87%", but 0.87
  // would give "Match 0.87%".
  match: (percent: number): Bilingual => [`Match ${percent}%`, `Match ${percent}%`],

  lookingForSources: ['Looking for sources…', 'Recherche de sources…'],
  // The count is a string, so the caller decides its form. The same string goes into both
  // languages.
  searchingSources: (count: string): Bilingual => [
    `Searching sources… ${count}`,
    `Recherche des sources… ${count}`,
  ],
  searchingIn: (name: string, count: string): Bilingual => [
    `Searching ${name}… ${count}`,
    `Recherche dans ${name}… ${count}`,
  ],
  searchFailed: ['Unable to search sources', 'Impossible de rechercher les sources'],

  whereToWatch: ['Where to watch', 'Où regarder'],
  allSources: ['All sources', 'Toutes les sources'],
  recommended: ['Recommended', 'Recommandé'],
  otherSources: ['Other sources', 'Autres sources'],
  availableSources: ['Available sources', 'Sources disponibles'],
  chooseSource: [
    'Choose from one of your configured sources.',
    'Sélectionne parmi une de tes sources configurées.',
  ],

  noSource: ['No configured source', 'Aucune source configurée'],
  configureSource: [
    'Configure a source in the settings to display playback options.',
    'Configure une source dans les paramètres pour afficher les options de lecture.',
  ],
  addSource: ['Add source', 'Ajouter une source'],
  indexing: ['Indexing your source…', 'Indexation de ta source en cours…'],
  indexingMessage: [
    'Your source is still building its index. Try again in a moment.',
    'Ta source est encore en train de construire son index. Réessaie dans un instant.',
  ],
  unhealthy: ["Your source doesn't seem to be working", 'Ta source ne semble pas fonctionner'],
  // The name is put between the quotation marks of each language, so callers pass it without any.
  oneUnhealthy: (name: string): Bilingual => [
    `"${name}" has no usable content right now, or ran into an error.`,
    `« ${name} » n'a pas de contenu utilisable pour le moment, ou a rencontré une erreur.`,
  ],
  // The sentence is plural whatever the count is. For a single source, oneUnhealthy has a wording
  // that names it instead.
  allUnhealthy: (count: number): Bilingual => [
    `None of your ${count} active sources currently have usable content.`,
    `Aucune de tes ${count} sources actives n'a de contenu utilisable pour le moment.`,
  ],
  checkSource: ['Check source', 'Vérifier la source'],
  noStream: ['No stream found', 'Aucun flux trouvé'],
  noMatch: [
    'No result currently matches in the configured sources.',
    'Aucun résultat ne correspond pour le moment dans les sources configurées.',
  ],
  playlistHint: [
    'M3U playlists rely on title matching, which can fail for some content.',
    'Les playlists M3U reposent sur la correspondance de titres, qui peut échouer sur certains contenus.',
  ],
} as const;
