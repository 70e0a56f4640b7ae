/** A closed set of named values in a fixed order, and the texts by which they are stored or sent. */
export interface Enumeration<Value extends string> {
  readonly values: readonly Value[];
  indexOf(value: Value): number;
  textOf(value: Value): string;
  /** The value with exactly this text, else the fallback. */
  fromText<Fallback = undefined>(text: unknown, fallback?: Fallback): Value | Fallback;
  /** For messages: the type's name and the value's, "AppSurface.tv". */
  print(value: Value): string;
}

export type ValueOf<Type> = Type extends Enumeration<infer Value> ? Value : never;

/** Values are their own texts when given as a list. */
export function enumeration<const Value extends string>(
  typeName: string,
  definition: readonly Value[] | Readonly<Record<Value, string>>,
): Enumeration<Value> {
  const texts = new Map<Value, string>(
    isList(definition)
      ? definition.map((value) => [value, value])
      : (Object.entries(definition) as [Value, string][]),
  );
  const values = [...texts.keys()];
  return {
    values,
    indexOf: (value) => values.indexOf(value),
    textOf: (value) => texts.get(value) ?? value,
    fromText: <Fallback>(text: unknown, fallback?: Fallback) =>
      values.find((value) => texts.get(value) === text) ?? (fallback as Fallback),
    print: (value) => `${typeName}.${value}`,
  };
}

function isList<Value extends string>(
  definition: readonly Value[] | Readonly<Record<Value, string>>,
): definition is readonly Value[] {
  return Array.isArray(definition);
}
