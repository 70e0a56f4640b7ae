/** What is said of films and series, and what can be done with them, on every page that lists some. */
export const titleTexts = {
  addFavorite: ['Add to favorites', 'Ajouter aux favoris'],
  removeFavorite: ['Remove favorite', 'Retirer des favoris'],
  signInForFavorites: [
    'Sign in to keep a list of your own.',
    'Connecte-toi pour garder ta propre liste.',
  ],
  moreInfo: ['More Info', "Plus d'infos"],
  play: ['Play', 'Lecture'],
  episodes: ['Episodes', 'Épisodes'],
  movie: ['Movie', 'Film'],
  series: ['Series', 'Série'],
} as const;
