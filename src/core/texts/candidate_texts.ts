/** What is said of the streams that a title has. */
export const candidateTexts = {
  uncertainMatch: ['Uncertain match', 'Correspondance incertaine'],
} as const;
