/** Words that stand on buttons and notices everywhere. */
export const commonTexts = {
  add: ['Add', 'Ajouter'],
  back: ['Back', 'Retour'],
  cancel: ['Cancel', 'Annuler'],
  close: ['Close', 'Fermer'],
  details: ['Details', 'Détails'],
  momentAgo: ['a moment ago', 'à l’instant'],
  retry: ['Retry', 'Réessayer'],
} as const;
