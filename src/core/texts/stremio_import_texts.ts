/*
 * Holds the wording for an import of Stremio addons, from the sign-in through the choice of addons
 * to the result. Each text is a pair in the shape that textTable takes, English first, so the
 * order within a pair decides the language. Texts that depend on a count are functions, and they
 * choose singular or plural within each language.
 */
import type { Bilingual } from './text_table.ts';

/** Bringing the addons of a Stremio account. */
export const stremioImportTexts = {
  title: ['Import from Stremio', 'Importer depuis Stremio'],
  importSignIn: [
    'Sign in to Stremio, and choose which of your addons come along. Orvy keeps nothing of it.',
    'Connecte-toi à Stremio et choisis les addons à récupérer. Orvy n’en garde rien.',
  ],
  byEmail: ['E-mail', 'E-mail'],
  byAuthKey: ['Auth key', 'Clé d’accès'],
  email: ['E-mail', 'E-mail'],
  authKey: ['Auth key', 'Clé d’accès'],
  signIn: ['Sign in', 'Se connecter'],
  loadingAddons: ['Reading your addons…', 'Lecture de tes addons…'],
  chooseAddons: ['Choose your addons', 'Choisis tes addons'],
  noAddons: ['This account has no addons', 'Ce compte n’a aucun addon'],
  addonsNotLoaded: ['Your addons can’t be read', 'Impossible de lire tes addons'],
  fresh: ['New', 'Nouveau'],
  alreadyPresent: ['Present', 'Présent'],
  unsupported: ['Unsupported', 'Non supporté'],
  // Exactly 1 takes the singular, so 0 gives "Import 0 addons".
  importAddons: (count: number): Bilingual => [
    count === 1 ? 'Import 1 addon' : `Import ${count} addons`,
    count === 1 ? 'Importer 1 addon' : `Importer ${count} addons`,
  ],
  importing: ['Importing your addons…', 'Importation de tes addons…'],
  imported: (count: number): Bilingual => [
    count === 1 ? '1 addon imported' : `${count} addons imported`,
    count === 1 ? '1 addon importé' : `${count} addons importés`,
  ],
  // In French the verb changes with the noun: "n’a pas pu" for 1, "n’ont pas pu" for 2.
  importFailures: (count: number): Bilingual => [
    count === 1 ? '1 addon couldn’t be imported:' : `${count} addons couldn’t be imported:`,
    count === 1
      ? '1 addon n’a pas pu être importé :'
      : `${count} addons n’ont pas pu être importés :`,
  ],
  importFailed: ['The import failed', 'L’importation a échoué'],
} as const;
