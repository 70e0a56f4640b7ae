/*
 * Holds the wording for accounts as pairs, English first and French second, under one key for each
 * text. Plain texts are constant tuples, while those that depend on an address, a name or a time
 * are functions that build both languages at once. `as const` keeps the pairs from widening to
 * string arrays, but doesn't reach into function bodies, which is why the functions state
 * `Bilingual` as their result. Some entries only make sense together: the acceptance sentence is
 * read as `acceptBeforeTerms`, `termsLink`, `acceptBetween`, `privacyLink`, and the spaces at the
 * edges of its pieces keep the words apart.
 */
import { deName } from './de_name.ts';
import type { Bilingual } from './text_table.ts';

/** Signing in, and what people do with their account. */
export const accountTexts = {
  logIn: ['Log in', 'Se connecter'],
  logInMessage: [
    'Find your sources, profiles and favorites on this device.',
    'Retrouve tes sources, tes profils et tes favoris sur cet appareil.',
  ],
  createAccount: ['Create account', 'Créer un compte'],
  createAccountMessage: [
    'Your sources and where you left off, on all your devices.',
    'Tes sources et ta progression, sur tous tes appareils.',
  ],
  email: ['Email', 'E-mail'],
  password: ['Password', 'Mot de passe'],
  newPassword: ['New password', 'Nouveau mot de passe'],
  repeatPassword: ['New password again', 'Nouveau mot de passe, encore'],
  currentPassword: ['Current password', 'Mot de passe actuel'],
  passwordRule: ['At least 8 characters', 'Au moins 8 caractères'],
  enterPassword: ['Enter your password.', 'Entre ton mot de passe.'],
  enterEmail: ['Enter your email address.', 'Entre ton adresse e-mail.'],
  passwordTooShort: [
    'Password must be at least 8 characters.',
    'Le mot de passe doit contenir au moins 8 caractères.',
  ],
  passwordsDiffer: ['Passwords do not match.', 'Les mots de passe ne correspondent pas.'],
  codeRule: ['Code must be 6 digits.', 'Le code doit faire 6 chiffres.'],
  noAccountYet: ['New here? Create an account', 'Pas encore de compte ? Crée-en un'],
  hasAccount: ['Already have an account? Log in', 'Déjà un compte ? Connecte-toi'],
  forgotPassword: ['Forgot your password?', 'Mot de passe oublié ?'],
  /** Pieces of one sentence, around the links to both documents. */
  acceptBeforeTerms: [
    'By creating an account, you accept the ',
    'En créant un compte, tu acceptes les ',
  ],
  acceptBetween: [' and the ', ' et la '],
  termsLink: ['terms of use', 'conditions d’utilisation'],
  privacyLink: ['privacy policy', 'politique de confidentialité'],

  wrongCredentials: [
    'This email and password don’t go together.',
    'Cet e-mail et ce mot de passe ne vont pas ensemble.',
  ],
  wrongPassword: ['This password is wrong.', 'Ce mot de passe est faux.'],
  addressTaken: [
    'This address already has an account. Log in instead.',
    'Cette adresse a déjà un compte. Connecte-toi plutôt.',
  ],
  wrongCode: [
    'This code is wrong or too old. Ask for a new one.',
    'Ce code est faux ou trop ancien. Demandes-en un nouveau.',
  ],
  noBackend: [
    'This Orvy has no server for accounts. You can go on as a guest.',
    'Cet Orvy n’a pas de serveur pour les comptes. Tu peux continuer en invité.',
  ],

  scanTitle: ['Log in with your phone', 'Connecte-toi avec ton téléphone'],
  scanMessage: [
    'Point its camera at this code, and this TV is in.',
    'Vise ce code avec l’appareil photo, et cette télé est connectée.',
  ],
  orOpen: ['Or open this address', 'Ou ouvre cette adresse'],
  andType: ['and type this code', 'et tape ce code'],
  qrCode: ['QR code', 'QR code'],
  loadingCode: ['Getting a code …', 'Un code arrive …'],
  waitingForPhone: ['Waiting for your phone …', 'En attente de ton téléphone …'],
  backendAway: ['No connection. Orvy keeps trying.', 'Pas de connexion. Orvy réessaie.'],
  serverSilent: ['The server doesn’t answer', 'Le serveur ne répond pas'],
  serverSilentMessage: [
    'Your profiles and sources come as soon as it does.',
    'Tes profils et tes sources arrivent dès qu’il répond.',
  ],
  askingAgain: ['Orvy keeps asking …', 'Orvy réessaie …'],
  phoneApproved: ['You’re in. Just a moment …', 'C’est bon. Un instant …'],
  phoneDenied: [
    'The request was refused on the phone.',
    'La demande a été refusée sur le téléphone.',
  ],
  codeExpired: ['This code is too old.', 'Ce code est trop ancien.'],
  newCode: ['New code', 'Nouveau code'],
  useEmail: ['Use e-mail instead', 'Utiliser l’e-mail'],

  resetTitle: ['A new password', 'Un nouveau mot de passe'],
  resetMessage: [
    'We send a code to the address of your account.',
    'Nous envoyons un code à l’adresse de ton compte.',
  ],
  sendCode: ['Send the code', 'Envoyer le code'],
  sentTitle: ['Check your e-mail', 'Regarde tes e-mails'],
  // The condition in the sentence matters: it tells that a code is coming only if the address has
  // an account, and so doesn't reveal whether there is one. Keep the "if" in both languages when
  // rewording. The address is inserted as given, without trimming or a check.
  sentMessage: (email: string): Bilingual => [
    `If ${email} has an account, a code is on its way there.`,
    `Si ${email} a un compte, un code y est en route.`,
  ],
  haveCode: ['I have the code', 'J’ai le code'],
  sendAgain: ['Send again', 'Renvoyer'],
  // The number goes into the text as it is, so whole seconds have to come from the caller: 30
  // gives "Send again in 30 s", and 29.5 would show its fraction. The unit "s" spares both
  // languages a plural form. Zero would still read "in 0 s", for which `sendAgain` is the label
  // without a wait.
  sendAgainIn: (seconds: number): Bilingual => [
    `Send again in ${seconds} s`,
    `Renvoyer dans ${seconds} s`,
  ],
  code: ['Code from the mail', 'Code reçu par e-mail'],
  changePassword: ['Change password', 'Changer le mot de passe'],
  passwordChanged: ['Password changed. Log in with it.', 'Mot de passe changé. Connecte-toi avec.'],

  logOut: ['Log out', 'Se déconnecter'],
  logOutQuestion: ['Log out?', 'Se déconnecter ?'],
  logOutMessage: [
    'Sources, favorites and positions leave this device. Your account keeps them.',
    'Sources, favoris et progression quittent cet appareil. Ton compte les garde.',
  ],

  guestDescription: [
    'With an account, your sources, favorites and positions are on all your devices.',
    'Avec un compte, tes sources, tes favoris et ta progression sont sur tous tes appareils.',
  ],
  emailConfirmed: ['Confirmed', 'Confirmée'],
  emailNotConfirmed: ['Not confirmed yet', 'Pas encore confirmée'],
  confirmEmail: ['Confirm your address', 'Confirme ton adresse'],
  // Both sentences can take any address unchanged, since neither "to" nor "vers" depends on the
  // letter that follows. A French wording with "de" would need an elision before a vowel, as in
  // `askPinOf`.
  confirmEmailMessage: (email: string): Bilingual => [
    `A code goes to ${email}. With it we know that the address is yours.`,
    `Un code part vers ${email}. Il nous dit que l’adresse est à toi.`,
  ],
  confirm: ['Confirm', 'Confirmer'],
  emailIsConfirmed: ['Your address is confirmed.', 'Ton adresse est confirmée.'],
  passwordIsChanged: ['Password changed.', 'Mot de passe changé.'],
  oneDevice: ['One device at a time', 'Un seul appareil à la fois'],
  oneDeviceDetail: [
    'While one plays, the others can’t.',
    'Pendant que l’un lit, les autres ne peuvent pas.',
  ],
  startup: ['When Orvy starts', 'Au démarrage d’Orvy'],
  // French puts the owner behind the noun, and "de" becomes "d’" before a vowel sound, so the
  // preposition can't stand in the template: `deName` has to bring it along with the name. English
  // appends 's to every name, also to one that ends in s: "James" gives "Ask for James's PIN".
  askPinOf: (name: string): Bilingual => [
    `Ask for ${name}'s PIN`,
    `Demander le code PIN ${deName(name)}`,
  ],
  showAllProfiles: ['Show all profiles', 'Montrer tous les profils'],
  devices: ['Devices', 'Appareils'],
  unnamedDevice: ['Orvy', 'Orvy'],
  onlineNow: ['Online now', 'En ligne'],
  // The one string `ago` lands in both languages, so the caller has to phrase it in the language
  // that will be shown. With "5 min ago" the pair is "Seen 5 min ago" and "Vu 5 min ago", of which
  // only the first reads right; the French one needs "il y a 5 min".
  lastSeen: (ago: string): Bilingual => [`Seen ${ago}`, `Vu ${ago}`],
  // Takes a finished phrase in the shown language, as `lastSeen` does: "il y a 5 min" gives
  // "Dernière synchro il y a 5 min". An empty phrase would leave a sentence that ends in a space,
  // so a device without any sync needs `neverSynced` instead.
  lastSync: (ago: string): Bilingual => [`Last sync ${ago}`, `Dernière synchro ${ago}`],
  neverSynced: ['Not synced yet', 'Pas encore synchronisé'],
  deleteAccount: ['Delete the account', 'Supprimer le compte'],
  deleteQuestion: ['Delete your account?', 'Supprimer ton compte ?'],
  deleteMessage: [
    'All profiles, sources, favorites and positions will be gone, on every device. This can’t be undone.',
    'Tous les profils, sources, favoris et progressions disparaîtront, sur tous les appareils. C’est définitif.',
  ],
  delete: ['Delete', 'Supprimer'],
  notDeleted: [
    'Could not delete the account. Check your password and try again.',
    'Suppression impossible. Vérifie ton mot de passe et réessaie.',
  ],
  deleted: ['Account deleted.', 'Compte supprimé.'],
} as const;
