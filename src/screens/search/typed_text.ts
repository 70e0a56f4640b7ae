const characters = new Intl.Segmenter();

/** As people count them, however many code units each has. */
export function charactersOf(text: string): string[] {
  return Array.from(characters.segment(text), ({ segment }) => segment);
}

/** Never at the beginning, and never two in a row. */
export function appendSpace(text: string): string {
  return text === '' || text.endsWith(' ') ? text : `${text} `;
}

export function deleteLast(text: string): string {
  return charactersOf(text).slice(0, -1).join('');
}
