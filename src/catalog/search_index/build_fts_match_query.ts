/** Finds what has all words of at least one term, each as the beginning of a word. */
export function buildFtsMatchQuery(terms: readonly string[]): string {
  return terms
    .map((term) => term.split(' ').filter(Boolean))
    .filter((words) => words.length > 0)
    .map((words) => `(${words.map((word) => `${word}*`).join(' ')})`)
    .join(' OR ');
}

/** Finds what has at least one term as it stands. */
export function buildFtsPhraseQuery(terms: readonly string[]): string {
  return terms.map((term) => `"${term.replaceAll('"', '""')}"`).join(' OR ');
}
