/*
 * Holds the wording of the terms and the privacy policy in English and French, and the types that
 * tie each document to its sections. LegalSentence picks a document by its key, and
 * LegalDocumentView looks up the sections under that key and shows them. The texts are plain
 * constants, so nothing is loaded and no document can be absent when it is opened.
 */
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import type { Bilingual } from '../../core/texts/text_table.ts';

/**
 * The notice has no sections in legalDocuments; terms and privacy do.
 */
export const LegalPage = enumeration('LegalPage', {
  notice: 'legal',
  terms: 'terms',
  privacy: 'privacy',
});
/**
 * Type and constant share a name on purpose of use: one import gives the value at run time and the
 * type to the checker.
 */
export type LegalPage = ValueOf<typeof LegalPage>;

/**
 * One heading with one paragraph. Sections carry no id of their own, so the view uses the first
 * entry of the title as the React key: two sections of the same document can't share an English
 * title.
 */
export interface LegalSection {
  /**
   * English comes first and French second, here and in the text. Swapping a pair would still
   * compile and show the wrong language.
   */
  readonly title: Bilingual;
  readonly text: Bilingual;
}

/** The documents that a newcomer accepts. */
export type LegalDocument = Exclude<LegalPage, 'notice'>;

/**
 * The Record type makes the compiler ask for an entry for each LegalDocument. The order of the
 * sections is the order on the page. The sentences describe how the app behaves, such as deleting
 * an account in the settings, so a change of that behaviour touches the wording in both languages.
 * The French uses typographic apostrophes, which also can't end the single-quoted strings.
 */
export const legalDocuments: Readonly<Record<LegalDocument, readonly LegalSection[]>> = {
  terms: [
    {
      title: ['What Orvy is', 'Ce qu’est Orvy'],
      text: [
        'Orvy is a player. It hosts, sells and recommends no channels, films, series or playlists.',
        'Orvy est un lecteur. Il n’héberge, ne vend et ne recommande ni chaînes, ni films, ni séries, ni playlists.',
      ],
    },
    {
      title: ['Your sources', 'Tes sources'],
      text: [
        'You choose the sources that you add, and you answer for having the right to use them. What they offer, and whether it works, is up to those who run them.',
        'Tu choisis les sources que tu ajoutes, et c’est à toi de t’assurer que tu as le droit de les utiliser. Leur contenu et leur bon fonctionnement dépendent de ceux qui les gèrent.',
      ],
    },
    {
      title: ['Your account', 'Ton compte'],
      text: [
        'An account is optional and for you and your household. Keep its password to yourself. You can delete it at any time in the settings.',
        'Le compte est facultatif et réservé à toi et à ton foyer. Garde son mot de passe pour toi. Tu peux le supprimer à tout moment dans les réglages.',
      ],
    },
    {
      title: ['The app', 'L’application'],
      text: [
        'Orvy is provided as it is and changes over time. An update may be needed to go on using it.',
        'Orvy est fourni tel quel et évolue avec le temps. Une mise à jour peut être nécessaire pour continuer à l’utiliser.',
      ],
    },
  ],
  privacy: [
    {
      title: ['On this device', 'Sur cet appareil'],
      text: [
        'Your sources and settings are kept on this device, and passwords in its protected storage.',
        'Tes sources et tes réglages sont conservés sur cet appareil, et les mots de passe dans son espace protégé.',
      ],
    },
    {
      title: ['With an account', 'Avec un compte'],
      text: [
        'With an account, Orvy also keeps your favourites and progress. All of it is then on this device and on our server, so that your other devices have it too. Deleting the account deletes it there.',
        'Avec un compte, Orvy garde aussi tes favoris et ta progression. Tout se trouve alors sur cet appareil et sur notre serveur, pour que tes autres appareils en profitent aussi. Supprimer le compte efface tout du serveur.',
      ],
    },
    {
      title: ['What goes over the network', 'Ce qui passe par le réseau'],
      text: [
        'Orvy talks to your sources directly. It asks our server for descriptions, posters and updates.',
        'Orvy parle directement à tes sources. Il demande à notre serveur les descriptions, les affiches et les mises à jour.',
      ],
    },
    {
      title: ['Crash reports and usage figures', 'Rapports d’erreur et mesures d’usage'],
      text: [
        'They help us to find faults and hold neither your passwords nor the addresses of your sources. You can turn off each of them in the settings, under Privacy.',
        'Ils nous aident à trouver les défauts et ne contiennent ni tes mots de passe ni les adresses de tes sources. Tu peux couper les uns et les autres dans les réglages, sous Confidentialité.',
      ],
    },
  ],
};
