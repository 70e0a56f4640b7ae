import { decimal } from './decimal.ts';
import type { Bilingual } from './text_table.ts';

/** What people read while their sources are indexed. */
export const indexingTexts = {
  indexingSource: (name: string): Bilingual => [`Indexing ${name}`, `Indexation de ${name}`],
  /** The channels are named once there are some. */
  indexingProgressText: (channels: number, titles: number): Bilingual => {
    const [enChannels, frChannels] =
      channels === 0
        ? ['', '']
        : [`${decimal(channels, 'en')} channels · `, `${decimal(channels, 'fr')} chaînes · `];
    return [
      `${enChannels}${decimal(titles, 'en')} titles indexed…`,
      `${frChannels}${decimal(titles, 'fr')} titres indexés…`,
    ];
  },
} as const;
