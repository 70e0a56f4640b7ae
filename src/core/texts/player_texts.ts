/** What the player says. */
export const playerTexts = {
  reconnecting: ['Reconnecting…', 'Reconnexion…'],
  errorTitle: ['Playback error', 'Erreur de lecture'],
  changeSource: ['Change source', 'Changer de source'],
  unreachable: [
    "This source can't be reached. The server may be down, or the link may have expired.",
    'Cette source est injoignable. Le serveur est peut-être hors ligne, ou le lien a expiré.',
  ],
  refused: [
    'Your provider refused this stream. One of your other devices may already be playing, your subscription may have expired, or its password may have changed.',
    'Ton fournisseur a refusé cette lecture. Une lecture est peut-être déjà en cours sur un autre de tes appareils, ton abonnement a expiré, ou son mot de passe a changé.',
  ],
  gone: [
    'This stream is no longer at this address. The link may have expired.',
    "Ce flux n'est plus à cette adresse. Le lien a peut-être expiré.",
  ],
  unsupportedFormat: [
    "This stream isn't playable: the format wasn't recognised, or the server sent something other than video.",
    "Ce flux n'est pas lisible\u00a0: format non reconnu, ou le serveur a renvoyé autre chose que de la vidéo.",
  ],
  interrupted: [
    'The stream stopped mid-playback. Retry, or pick another source.',
    "Le flux s'est interrompu en cours de lecture. Réessaie, ou choisis une autre source.",
  ],
  unknown: [
    'Playback failed. Please retry or try a different source.',
    'La lecture a échoué. Réessaie ou change de source.',
  ],
  lastAttempt: [
    "This channel didn't play last time. Retry, or pick another one.",
    "Cette chaîne n'a pas pu être lue la dernière fois. Réessaie, ou choisis-en une autre.",
  ],
  episodeNotLoaded: ['Unable to load episode', "Impossible de charger l'épisode"],
  unavailable: ['Playback unavailable', 'Lecture indisponible'],
  nothingPrepared: [
    'No stream has been prepared for this session. Start playback from a details page or a live channel.',
    'Aucun flux n’a été préparé pour cette session. Lance la lecture depuis une fiche ou une chaîne live.',
  ],
  backHome: ['Back home', 'Retour accueil'],
  // The `as const` here is needed as well as the one that closes the table: a const assertion
  // doesn't reach into a function body, so without it the result would be a plain string[] with no
  // fixed length. With it, playingOn('TV') is a readonly pair, 'Playing on “TV”' first and
  // 'Lecture sur « TV »' second. An empty device leaves the quotes empty; playingElsewhere is the
  // wording that needs no name.
  playingOn: (device: string) => [`Playing on “${device}”`, `Lecture sur « ${device} »`] as const,
  playingElsewhere: ['Playing on another device', 'Lecture sur un autre appareil'],
  // The name appears in the first sentence only; the second one is fixed. For 'Kids' the English
  // half opens with 'Kids is already watching'. The French verb stays 'regarde' whatever the name,
  // so nothing about the person has to be known for agreement. The inner `as const` keeps the
  // two-element tuple, as in playingOn.
  watchingElsewhere: (profile: string) =>
    [
      `${profile} is already watching on another device. Only one device can play this at a time.`,
      `${profile} regarde déjà sur un autre appareil. Un seul appareil à la fois peut lire ceci.`,
    ] as const,
} as const;
