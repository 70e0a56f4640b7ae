/** The home page, and what tells of the app's state on every page of a TV. */
export const homeTexts = {
  offline: ['Offline. Trying again shortly.', 'Hors ligne. Nouvel essai dans un instant.'],
  sourceMovies: ['Movies from your sources', 'Films de vos sources'],
  sourceSeries: ['Series from your sources', 'Séries de vos sources'],
  noSource: ['No source configured', 'Aucune source configurée'],
  noSourceOnTv: [
    'No source configured · Settings › Sources',
    'Aucune source configurée · Réglages › Sources',
  ],
  setUpSources: ['Set up my sources', 'Configurer mes sources'],
  check: ['Check', 'Vérifier'],
} as const;
