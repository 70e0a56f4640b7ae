const TEXT = /^(\d{1,6})([s%])$/;

/** How long before the end of an episode the next one starts. */
export interface EpisodeEndOffset {
  /** Seconds, or percent of the episode. */
  readonly value: number;
  readonly isPercent: boolean;
}

export const EpisodeEndOffset = {
  /** "60s" or "5%". */
  format: ({ value, isPercent }: EpisodeEndOffset): string => `${value}${isPercent ? '%' : 's'}`,

  parse: (text: string): EpisodeEndOffset | undefined => {
    const [, value, unit] = TEXT.exec(text) ?? [];
    return value === undefined ? undefined : { value: Number(value), isPercent: unit === '%' };
  },
};
