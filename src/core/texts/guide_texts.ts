/*
 * Supplies the wording for TV guides: where they come from, their download state and how many
 * channels they cover. Entries are pairs with English first and French second. Counts pass through
 * decimal once per language, because the two group thousands differently, while times arrive as
 * finished text.
 */
import { decimal } from './decimal.ts';
import type { Bilingual } from './text_table.ts';

/** What people read of their TV guides. */
export const guideTexts = {
  refreshingGuide: (name: string): Bilingual => [
    `Refreshing the guide for ${name}`,
    `Mise à jour du guide de ${name}`,
  ],
  // With 1500 of 12034, English reads "1,500 of 12,034 channels have a guide". French has the same
  // numbers with a narrow space as the separator.
  channelsWithGuide: (matched: number, total: number): Bilingual => [
    `${decimal(matched, 'en')} of ${decimal(total, 'en')} channels have a guide`,
    `${decimal(matched, 'fr')} chaînes sur ${decimal(total, 'fr')} ont un guide`,
  ],
  /** The time as `timeAgo` tells it. */
  coverageMeasured: (time: string): Bilingual => [`As of ${time}`, `Mesuré ${time}`],
  guides: ['TV guides', 'Guides TV'],
  guidesDescription: [
    'Where the programmes of your channels come from. The first guide that knows a channel counts.',
    'D’où vient le programme de tes chaînes. Le premier guide qui connaît une chaîne compte.',
  ],
  noGuides: [
    'None of your sources brings a guide. You can add one by its address.',
    'Aucune de tes sources n’apporte de guide. Tu peux en ajouter un par son adresse.',
  ],
  guideOff: ['Off', 'Désactivé'],
  guideRefreshing: ['Being downloaded…', 'Téléchargement en cours…'],
  guideNotDownloaded: ['Not downloaded yet', 'Pas encore téléchargé'],
  guideFailed: ['Reading this guide failed.', 'La lecture de ce guide a échoué.'],
  // The singular is chosen from the raw number, before decimal turns it into a string. The time
  // goes into both languages unchanged, so it has to be in the reader's language already.
  guideStatus: (channels: number, time: string): Bilingual => [
    `${decimal(channels, 'en')} ${channels === 1 ? 'channel' : 'channels'} · ${time}`,
    `${decimal(channels, 'fr')} ${channels === 1 ? 'chaîne' : 'chaînes'} · ${time}`,
  ],
  refreshEpg: ['Refresh EPG', "Actualiser l'EPG"],
  addGuide: ['Add a guide', 'Ajouter un guide'],
  guideUrl: ['Address (XMLTV)', 'Adresse (XMLTV)'],
  coverageNotMeasured: ['Coverage not measured yet.', 'Couverture pas encore mesurée.'],
} as const;
