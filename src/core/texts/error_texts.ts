/**
 * Holds the sentences shown when something fails, from a full disk to a refused login, each as a
 * pair with English first and French second. The text for a full disk is a constant of its own, so
 * that it can be imported without the table; diskFull refers to that same pair, and a change to it
 * reaches both. These are wordings only: which failure leads to which sentence is decided by the
 * code that looks them up. The password text spells out its minimum of 8 characters, so it has to
 * be edited by hand if that limit changes.
 */
export const DISK_FULL_TEXT = [
  'The disk is full. Make some room, then try again.',
  'Le disque est plein. Libère de la place, puis réessaie.',
] as const;

/** What people read when something failed. */
export const errorTexts = {
  diskFull: DISK_FULL_TEXT,
  somethingWentWrong: ['Something went wrong.', 'Une erreur est survenue.'],
  playbackConflict: [
    'Only one device can play this at a time. Stop playback on the other device, then try again.',
    'Un seul appareil à la fois peut lire ceci. Arrête la lecture sur l’autre appareil, puis réessaie.',
  ],
  invalidCode: ["This code isn't valid.", "Ce code n'est pas valide."],
  invalidPosition: [
    "This playback position isn't valid.",
    "Cette position de lecture n'est pas valide.",
  ],
  invalidIdentifier: ["This identifier isn't valid.", "Cet identifiant n'est pas valide."],
  invalidPin: ["This PIN isn't valid.", "Ce code PIN n'est pas valide."],
  invalidProfileName: ["This profile name isn't valid.", "Ce nom de profil n'est pas valide."],
  passwordTooShort: [
    'Password must be at least 8 characters.',
    'Le mot de passe doit contenir au moins 8 caractères.',
  ],
  invalidEmail: ['Enter a valid email address.', 'Entre une adresse email valide.'],
  serverTrouble: [
    "The server can't handle this request right now.",
    'Le serveur ne peut pas traiter cette demande pour le moment.',
  ],
  invalidCredentials: ['Invalid credentials.', 'Identifiants invalides.'],
  forbidden: ["You don't have access to this.", "Tu n'as pas accès à ce contenu."],
  notFound: ['This content no longer exists.', "Ce contenu n'existe plus."],
  conflict: [
    'This conflicts with something that already exists.',
    'Cela entre en conflit avec un élément existant.',
  ],
  invalidInformation: [
    'Some of the information provided is invalid.',
    'Certaines informations fournies sont invalides.',
  ],
  rateLimited: [
    'Too many attempts. Try again in a moment.',
    'Trop de tentatives. Réessaie dans un instant.',
  ],
  sourceNotVerified: ["We couldn't verify this source.", 'Impossible de vérifier cette source.'],
  serverSlow: [
    'The server took too long to respond.',
    'Le serveur a mis trop de temps à répondre.',
  ],
  serverUnreachable: [
    "We couldn't reach the server. Check your connection.",
    'Impossible de joindre le serveur. Vérifie ta connexion.',
  ],
  playbackUnsupported: [
    'The source module does not support this playback yet.',
    'Le module de source ne supporte pas encore cette lecture.',
  ],
  noContentStream: [
    'No stream was found for this content.',
    'Aucun flux n’a été trouvé pour ce contenu.',
  ],
  noEpisodeStream: [
    'No stream was found for this episode.',
    'Aucun flux n’a été trouvé pour cet épisode.',
  ],
  stremioLoginRefused: [
    "Stremio didn't accept this email or password.",
    "Stremio n'a pas accepté cet e-mail ou ce mot de passe.",
  ],
} as const;
