/** Puts words in their places in a form, such as "{L} - {t} ({y})". */
export function writeForm(form: string, words: Readonly<Record<string, string>>): string {
  return form.replaceAll(/\{(\w)\}/g, (place, letter: string) => words[letter] ?? place);
}
