/** Turns rows of "plain text: letters it replaces" into a look-up by letter. */
export function plainLetters(rows: Readonly<Record<string, string>>): ReadonlyMap<string, string> {
  return new Map(
    Object.entries(rows).flatMap(([plain, letters]) =>
      Array.from(letters, (letter) => [letter, plain] as const),
    ),
  );
}
