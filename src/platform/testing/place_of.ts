/** Where a word is drawn. */
export function placeOf(word: string, host: Element): DOMRect {
  const texts = document.createTreeWalker(host, NodeFilter.SHOW_TEXT);
  // Each text node is searched by itself, so a word split between two elements isn't found; the
  // first match in document order wins.
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    const start = text.textContent!.indexOf(word);
    if (start < 0) continue;
    // A range measures the word alone, not its whole element.
    const range = document.createRange();
    range.setStart(text, start);
    range.setEnd(text, start + word.length);
    return range.getBoundingClientRect();
  }
  throw new Error(`There is no "${word}".`);
}
