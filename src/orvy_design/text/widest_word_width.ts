import type { TextRuler } from './text_ruler.ts';

/** How wide a box must be so that no word of the texts has to break. */
export function widestWordWidth(texts: readonly string[], ruler: TextRuler): number {
  const words = new Set(texts.flatMap((text) => text.match(/\S+/gu) ?? []));
  return words.size === 0 ? 0 : ruler.widthOf([...words].join('\n'));
}
