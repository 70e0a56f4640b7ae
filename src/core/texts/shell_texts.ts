/** What surrounds every page: where it leads, and its search field. */
export const shellTexts = {
  home: ['Home', 'Accueil'],
  search: ['Search', 'Recherche'],
  live: ['Live', 'Live'],
  settings: ['Settings', 'Réglages'],
  openSearch: ['Search', 'Rechercher'],
  clearSearch: ['Clear', 'Effacer'],
  suggestions: ['Suggestions', 'Suggestions'],
  searchHint: [
    'Search for a movie, series, channel...',
    'Rechercher un film, une série, une chaîne...',
  ],
  channelSearchHint: ['Search for a channel', 'Rechercher une chaîne'],
  quitQuestion: ['Quit Orvy?', 'Quitter Orvy ?'],
  quit: ['Quit', 'Quitter'],
  closePage: ['You can close this page now.', 'Tu peux fermer cette page.'],
} as const;
