/*
 * Holds the wording for updates of the app as English and French pairs: the offer, the download,
 * the opening, a failure, an update that is required, and the check for a new version. Texts that
 * name a version or a percentage are functions, which put the value into both languages.
 */
import type { Bilingual } from './text_table.ts';

/** New versions of the app. */
export const updateTexts = {
  available: (version: string): Bilingual => [
    `Version ${version} is available`,
    `La version ${version} est disponible`,
  ],
  update: ['Update', 'Mettre à jour'],
  later: ['Later', 'Plus tard'],
  preparing: ['Preparing the update', 'Préparation de la mise à jour'],
  // The number goes in as it comes, without rounding. French sets a space before the colon and the
  // percent sign.
  downloaded: (percent: number): Bilingual => [`Update: ${percent}%`, `Mise à jour : ${percent} %`],
  opening: ['Opening the update', 'Ouverture de la mise à jour'],
  handedOver: ['The update is ready', 'La mise à jour est prête'],
  goOnOutside: [
    'Go on in the window that has opened.',
    'Continue dans la fenêtre qui vient de s’ouvrir.',
  ],
  openAgain: ['Open again', 'Rouvrir'],
  failed: ['Update failed', 'Échec de la mise à jour'],
  failedMessage: [
    'The update could not be installed. Try again in a moment.',
    'La mise à jour n’a pas pu s’installer. Réessaie dans un instant.',
  ],

  required: ['Orvy needs an update', 'Orvy a besoin d’une mise à jour'],
  requiredMessage: (version: string): Bilingual => [
    `This version can no longer be used. Version\u00a0${version} takes its place, with all you have saved.`,
    `Cette version n’est plus utilisable. La version\u00a0${version} la remplace, avec tout ce que tu as enregistré.`,
  ],
  whatIsNew: ['What is new', 'Nouveautés'],

  check: ['Check for updates', 'Rechercher des mises à jour'],
  checking: ['Checking…', 'Recherche en cours…'],
  upToDate: ['Orvy is up to date.', 'Orvy est à jour.'],
  checkFailed: ['The check failed. Try again later.', 'Échec de la recherche. Réessaie plus tard.'],
} as const;
