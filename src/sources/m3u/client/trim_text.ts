/** As `trim`, which takes longer than all the rest of reading a line even where there is nothing to cut. */
export function trimText(text: string): string {
  return isVisible(text.charCodeAt(0)) && isVisible(text.charCodeAt(text.length - 1))
    ? text
    : text.trim();
}

/** From "!" to "~"; other letters may be blanks of some kind. */
function isVisible(code: number): boolean {
  return code > 32 && code < 127;
}
