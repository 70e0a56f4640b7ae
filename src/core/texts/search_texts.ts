/*
 * Gives the search pages their wording as English and French pairs. One entry is a function
 * because it repeats what was searched for; the rest are constants, the labels for space, delete
 * and clear included.
 */
import type { Bilingual } from './text_table.ts';

/** What the search pages say. */
export const searchTexts = {
  // The query goes in unchanged, neither trimmed nor escaped, between straight quotes in both
  // languages: 'dune' gives 'Results for "dune"'.
  resultsFor: (query: string): Bilingual => [`Results for "${query}"`, `Résultats pour "${query}"`],
  movies: ['Movies', 'Films'],
  series: ['Series', 'Séries'],
  channels: ['Channels', 'Chaînes'],
  showAll: ['Show all', 'Tout afficher'],
  inCatalog: ['In your catalog', 'Dans ton catalogue'],
  noResults: ['No results', 'Aucun résultat'],
  noMatch: ['No content matches this search.', 'Aucun contenu ne correspond à cette recherche.'],
  unavailable: ['Search unavailable', 'Recherche indisponible'],
  howTo: [
    'Use the search bar to find a movie, series or channel.',
    'Utilise la barre de recherche pour trouver un film, une série ou une chaîne.',
  ],
  historySoon: ['History coming soon', 'Historique bientôt disponible'],
  historyPlace: [
    'Your recent searches will appear here once this area is connected.',
    'Tes dernières recherches apparaîtront ici dès que cette zone sera branchée.',
  ],
  space: ['Space', 'Espace'],
  deleteLast: ['Delete', 'Supprimer'],
  clear: ['Clear', 'Effacer'],
} as const;
