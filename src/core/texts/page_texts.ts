/** What stands where a page can't be shown. */
export const pageTexts = {
  settingsNotLoaded: ['Unable to load settings', 'Impossible de charger les réglages'],
  surfaceUnknown: ['Unable to detect the surface', 'Impossible de détecter la surface'],
  notFound: ['This page does not exist', 'Cette page n’existe pas'],
  backToStart: ['Back to the start', 'Revenir au début'],
  failed: ['This page could not be shown', 'Impossible d’afficher cette page'],
} as const;
