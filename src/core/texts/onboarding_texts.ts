/** What a newcomer reads first. */
export const onboardingTexts = {
  legalTitle: ['Before you start', 'Avant de commencer'],
  legalIntroduction: [
    'Orvy plays what your own sources give you. It comes with no channels, films or series.',
    'Orvy lit ce que tes propres sources te donnent. Aucune chaîne, aucun film ni aucune série n’est inclus.',
  ],
  yourSources: ['Your sources, your choice', 'Tes sources, ton choix'],
  yourSourcesDetail: [
    'Add only sources you have the right to use.',
    'Ajoute seulement des sources que tu as le droit d’utiliser.',
  ],
  yourData: ['Your data stays yours', 'Tes données restent à toi'],
  yourDataDetail: [
    'Without an account, your sources stay on this device. To keep favorites and where you left off, you need one.',
    'Sans compte, tes sources restent sur cet appareil. Il en faut un pour garder tes favoris et ta progression.',
  ],
  yourHelp: ['A better Orvy', 'Un meilleur Orvy'],
  yourHelpDetail: [
    'Crash reports and usage figures help us. You can turn them off in the settings.',
    'Les rapports d’erreur et les mesures d’usage nous aident. Tu peux les couper dans les réglages.',
  ],
  accept: ['Accept and continue', 'Accepter et continuer'],
  termsLink: ['Terms of use', 'Conditions'],
  privacyLink: ['Privacy', 'Confidentialité'],
  terms: ['Terms of use', 'Conditions d’utilisation'],
  privacyPolicy: ['Privacy policy', 'Politique de confidentialité'],
  notSaved: [
    'This could not be saved on this device. Please try again.',
    'Impossible d’enregistrer sur cet appareil. Réessaie.',
  ],
  welcomeTitle: ['All your television, in one place', 'Toute ta télé, au même endroit'],
  welcomeMessage: [
    'Live channels, films and series from all your sources, on every screen.',
    'Chaînes en direct, films et séries de toutes tes sources, sur tous tes écrans.',
  ],
  createAccount: ['Create an account', 'Créer un compte'],
  createAccountDetail: ['Sources and progress on all devices', 'Sources et progression partout'],
  logIn: ['Log in', 'Se connecter'],
  logInDetail: ['You already have an account', 'Tu as déjà un compte'],
  logInByPhoneDetail: ['With your phone, no typing', 'Avec ton téléphone, sans rien taper'],
  continueAsGuest: ['Continue as a guest', 'Continuer en invité'],
  continueAsGuestDetail: [
    'Your sources stay here. Favorites and progress need an account.',
    'Tes sources restent ici. Favoris et progression demandent un compte.',
  ],

  sessionEnded: [
    'Your session has ended. Log in again, and everything is back.',
    'Ta session a pris fin. Reconnecte-toi, et tout revient.',
  ],
  sourcesTitle: ['Add what you watch', 'Ajoute ce que tu regardes'],
  sourcesMessage: [
    'Orvy shows what your own sources offer. You find them in the settings later.',
    'Orvy affiche ce qu’offrent tes propres sources. Tu les retrouves ensuite dans les réglages.',
  ],
  sourcesSoFar: ['Your sources', 'Tes sources'],
  addSource: ['Add a source', 'Ajouter une source'],
  addAnotherSource: ['Add another source', 'Ajouter une autre source'],
  addSourceDetail: ['Xtream, M3U or Stremio', 'Xtream, M3U ou Stremio'],
  later: ['Later', 'Plus tard'],
  laterDetail: ['Look around first', 'Fais d’abord un tour'],
  goOn: ['Continue', 'Continuer'],
  goOnDetail: ['Orvy reads them meanwhile', 'Orvy les lit entre-temps'],
  useAccount: ['Log in or create an account', 'Se connecter ou créer un compte'],
} as const;
