/** What is said of how far people watched. */
export const progressTexts = {
  clear: ['Clear progress', 'Effacer la progression'],
  clearQuestion: ['Clear progress?', 'Effacer la progression ?'],
  clearMessage: [
    'Your progress in this title will be cleared.',
    'Ta progression dans ce titre sera effacée.',
  ],
} as const;
