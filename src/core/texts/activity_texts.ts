/** What goes on in the background. */
export const activityTexts = {
  sync: ['Updating your sources', 'Mise à jour de tes sources'],
  epg: ['Updating the TV guide', 'Mise à jour du guide TV'],
  both: ['Updating sources and TV guide', 'Mise à jour des sources et du guide TV'],
  done: ['All up to date', 'Tout est à jour'],
  accountSyncUnavailable: ['Account sync unavailable', 'Synchronisation du compte indisponible'],
  accountSyncUnavailableMessage: [
    'Local data remains available. Retry later to refresh playback progress, favorites, and synced preferences.',
    'Les données locales restent disponibles. Réessaie plus tard pour rafraîchir la progression, les favoris et les préférences synchronisées.',
  ],
  settingsDamaged: ['Some settings couldn’t be read', 'Certains réglages n’ont pas pu être lus'],
  settingsDamagedMessage: [
    'Orvy uses what is left of them. Check your sources and your settings.',
    'Orvy utilise ce qu’il en reste. Vérifie tes sources et tes réglages.',
  ],
  passwordsDamaged: [
    'Your stored passwords couldn’t be read',
    'Tes mots de passe enregistrés n’ont pas pu être lus',
  ],
  passwordsDamagedMessage: [
    'Enter them again, for your account and for your sources.',
    'Saisis-les de nouveau, pour ton compte et pour tes sources.',
  ],
} as const;
