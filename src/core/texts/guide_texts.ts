import type { Bilingual } from './text_table.ts';

/** What people read of their TV guides. */
export const guideTexts = {
  refreshingGuide: (name: string): Bilingual => [
    `Refreshing the guide for ${name}`,
    `Mise à jour du guide de ${name}`,
  ],
} as const;
