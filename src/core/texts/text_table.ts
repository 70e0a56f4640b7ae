/** A text in both languages, English first. */
export type Bilingual = readonly [english: string, french: string];

export type TextDefinition = Bilingual | ((...values: never[]) => Bilingual);

/** The texts of one area, in the language of the table. */
export type TextTable<Definitions> = {
  readonly [Name in keyof Definitions]: Definitions[Name] extends (
    ...values: infer Values
  ) => Bilingual
    ? (...values: Values) => string
    : string;
};

/** Chooses one language of an area's texts. */
export function textTable<Definitions extends Readonly<Record<string, TextDefinition>>>(
  definitions: Definitions,
  languageIndex: 0 | 1,
): TextTable<Definitions> {
  const texts = Object.entries(definitions).map(([name, definition]) => [
    name,
    typeof definition === 'function'
      ? (...values: never[]) => definition(...values)[languageIndex]
      : definition[languageIndex],
  ]);
  return Object.fromEntries(texts) as TextTable<Definitions>;
}
