/*
 * Supplies the live page with its messages for each state in which no channel is playing: no
 * source, indexing under way, a failed load, every group hidden, no usable channel, a first visit
 * or stopped playback. Many states come as a short title with a matching longer hint, so the two
 * should be changed together. Entries are pairs with English first and French second. The single
 * function counts hidden groups and formats the number for each language.
 */
import { decimal } from './decimal.ts';
import type { Bilingual } from './text_table.ts';

/** The live page, and what it says while nothing plays. */
export const liveTexts = {
  noSource: ['No active sources', 'Aucune source active'],
  activateSource: [
    'Add a source, then activate at least one source to load live channels.',
    'Ajoute une source, puis active au moins une source pour charger les chaînes live.',
  ],
  addSource: ['Add source', 'Ajouter une source'],
  indexing: ['Indexing channels…', 'Indexation des chaînes…'],
  indexingHint: [
    'Live channels are being indexed in the background. They will appear here shortly.',
    "Les chaînes en direct sont en cours d'indexation en arrière-plan. Elles apparaîtront ici sous peu.",
  ],
  indexedLater: [
    'A source that was just added on another device is read here a few minutes later.',
    'Une source qui vient d’être ajoutée sur un autre appareil est lue ici quelques minutes plus tard.',
  ],
  notLoaded: ['Unable to load live', 'Impossible de charger le live'],
  unavailable: ['Live unavailable', 'Live indisponible'],
  allHidden: ['All groups are hidden', 'Tous les groupes sont masqués'],
  allHiddenHint: [
    'All channel groups are currently hidden. Open group management to re-enable them.',
    'Tous les groupes de chaînes sont actuellement masqués. Ouvre la gestion des groupes pour en réactiver.',
  ],
  manageGroups: ['Manage groups', 'Gérer les groupes'],
  noChannel: ['No channel available', 'Aucune chaîne disponible'],
  noChannelHint: [
    'The active source does not return any usable live channel.',
    'La source active ne retourne aucune chaîne live exploitable.',
  ],
  // The phrase for one group is written out whole, because in French the noun, "adultes" aside,
  // and the participle both change with the number. 1 gives "1 adult group hidden (Parental
  // control)", 1500 gives "1,500 adult groups hidden (Parental control)". The part in brackets
  // stands outside the choice and is the same for every count.
  hiddenAdultGroups: (count: number): Bilingual => [
    `${count === 1 ? '1 adult group hidden' : `${decimal(count, 'en')} adult groups hidden`} (Parental control)`,
    `${count === 1 ? '1 groupe pour adultes masqué' : `${decimal(count, 'fr')} groupes pour adultes masqués`} (Contrôle parental)`,
  ],
  resume: ['Resume live TV', 'Reprendre le direct'],
  zappingHint: [
    'In the player: up and down to zap, right for channels and guide, left for the menu.',
    'Dans le lecteur : haut et bas pour zapper, droite pour les chaînes et le guide, gauche pour le menu.',
  ],
  pickFirst: ['Pick your first channel', 'Choisis ta première chaîne'],
  pickFirstHint: [
    'Nothing plays on its own the first time. Browse the catalogue and choose. Orvy resumes that channel next time.',
    'Rien ne se lance tout seul la première fois. Parcours le catalogue et choisis. Orvy reprendra cette chaîne la prochaine fois.',
  ],
  browse: ['Browse channels', 'Parcourir les chaînes'],
  stopped: ['Playback stopped', 'Lecture arrêtée'],
  pick: ['Pick a channel', 'Choisis une chaîne'],
  pickHint: ['Tap a channel to start watching.', 'Touche une chaîne pour lancer le direct.'],
} as const;
