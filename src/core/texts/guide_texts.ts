import { decimal } from './decimal.ts';
import type { Bilingual } from './text_table.ts';

/** What people read of their TV guides. */
export const guideTexts = {
  refreshingGuide: (name: string): Bilingual => [
    `Refreshing the guide for ${name}`,
    `Mise à jour du guide de ${name}`,
  ],
  channelsWithGuide: (matched: number, total: number): Bilingual => [
    `${decimal(matched, 'en')} of ${decimal(total, 'en')} channels have a guide`,
    `${decimal(matched, 'fr')} chaînes sur ${decimal(total, 'fr')} ont un guide`,
  ],
  /** The time as `timeAgo` tells it. */
  coverageMeasured: (time: string): Bilingual => [`As of ${time}`, `Mesuré ${time}`],
  coverageNotMeasured: ['Coverage not measured yet.', 'Couverture pas encore mesurée.'],
} as const;
