/*
 * Supplies the wording of the profile pages as pairs, English at index 0 and French at index 1.
 * Fixed wording is stored as data, while entries that carry a name, number or PIN are functions
 * that fill both halves from one argument. Nothing here keeps state or checks its input, so a
 * limit such as the one told in nameRule isn't enforced by this table.
 */
import { deName } from './de_name.ts';
import type { Bilingual } from './text_table.ts';

/** Who watches: choosing, making and changing profiles. */
export const profileTexts = {
  whoWatches: ['Who is watching?', 'Qui regarde ?'],
  newProfile: ['New profile', 'Nouveau profil'],
  editProfile: ['Edit profile', 'Modifier le profil'],
  manage: ['Edit profiles', 'Modifier les profils'],
  done: ['Done', 'Terminé'],
  remember: ['Remember this profile on this device', 'Mémoriser ce profil sur cet appareil'],
  refreshSync: ['Refresh sync', 'Actualiser la synchro'],
  refreshed: ['Everything is up to date.', 'Tout est à jour.'],
  locked: ['with a PIN', 'avec un code PIN'],

  firstTitle: ['Who are you?', 'Qui es-tu ?'],
  firstMessage: [
    'Your profile keeps what you watch apart. Others can have theirs later.',
    'Ton profil garde à part ce que tu regardes. D’autres pourront avoir le leur.',
  ],
  letsGo: ['Let’s go', 'C’est parti'],
  editorMessage: [
    'A profile has its own favorites, positions and settings.',
    'Un profil a ses propres favoris, sa progression et ses réglages.',
  ],
  name: ['Name', 'Nom'],
  nameRule: ['Up to 32 characters, without < > / \\ |', 'Jusqu’à 32 caractères, sans < > / \\ |'],
  avatar: ['Picture', 'Image'],
  avatarNumber: (number: number): Bilingual => [`Picture ${number}`, `Image ${number}`],
  save: ['Save', 'Enregistrer'],

  pin: ['PIN', 'Code PIN'],
  setPin: ['Protect with a PIN', 'Protéger par un code PIN'],
  changePin: ['Change the PIN', 'Changer le code PIN'],
  // Takes the PIN as a string so that leading zeros survive: '0420' gives 'PIN: 0420', where a
  // number would lose the first digit.
  pinIsGoingToBe: (pin: string): Bilingual => [`PIN: ${pin}`, `Code PIN : ${pin}`],
  removePin: ['Remove the PIN', 'Retirer le code PIN'],
  removePinQuestion: ['Remove the PIN?', 'Retirer le code PIN ?'],
  askPassword: ['Enter the password of your account.', 'Entre le mot de passe de ton compte.'],
  pinLost: [
    'That didn’t work, and the profile has no PIN now. Give it a new one.',
    'Ça n’a pas marché, et le profil n’a plus de code PIN. Donne-lui-en un nouveau.',
  ],
  newPinFor: (name: string): Bilingual => [`New PIN for ${name}`, `Nouveau code PIN pour ${name}`],
  // The English half adds 's to any name, so 'Lucas' becomes "Lucas's PIN". The French template
  // writes no linking word itself; what joins 'Code PIN' to the name comes from deName.
  pinOf: (name: string): Bilingual => [`${name}'s PIN`, `Code PIN ${deName(name)}`],
  pinHint: ['4 digits', '4 chiffres'],
  erase: ['Erase', 'Effacer'],
  open: ['Open', 'Ouvrir'],

  deleteProfile: ['Delete this profile', 'Supprimer ce profil'],
  deleteQuestion: ['Delete this profile?', 'Supprimer ce profil ?'],
  // In French 'supprimé' agrees with 'Le profil', not with the person, so one sentence fits every
  // name.
  deleteMessage: (name: string): Bilingual => [
    `The profile ${name} will be removed with its favorites and playback progress.`,
    `Le profil ${name} sera supprimé avec ses favoris et sa progression.`,
  ],
  delete: ['Delete', 'Supprimer'],
} as const;
