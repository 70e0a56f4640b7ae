/** What stands where a page can't be shown. */
export const pageTexts = {
  settingsNotLoaded: ['Unable to load settings', 'Impossible de charger les réglages'],
  secretsLocked: ['Your passwords are locked', 'Tes mots de passe sont verrouillés'],
  secretsLockedMessage: [
    'The key ring of this system doesn’t answer. Unlock it: Orvy keeps asking.',
    'Le trousseau de ce système ne répond pas. Déverrouille-le : Orvy réessaie.',
  ],
  surfaceUnknown: ['Unable to detect the surface', 'Impossible de détecter la surface'],
  notFound: ['This page does not exist', 'Cette page n’existe pas'],
  backToStart: ['Back to the start', 'Revenir au début'],
  failed: ['This page could not be shown', 'Impossible d’afficher cette page'],
} as const;
