import type { BasicProvider, ProviderGroup } from './provider.ts';

export interface Family<Argument, Member> {
  (argument: Argument): Member;
  readonly group: ProviderGroup;
}

/** One provider for each argument; arguments that say the same name the same provider. */
export function family<Argument, Member extends BasicProvider<never>>(
  create: (argument: Argument) => Member,
  keyOf: (argument: Argument) => string = valueKey,
): Family<Argument, Member> {
  const group = {};
  const member = (argument: Argument): Member => {
    const created = create(argument);
    created.group = group;
    created.key = keyOf(argument);
    created.argument = argument;
    return created;
  };
  return Object.assign(member, { group });
}

/** A text that is equal for equal plain data, whatever the order of its fields. */
export function valueKey(value: unknown): string {
  return (
    JSON.stringify(value, (_, part: unknown) => {
      if (typeof part !== 'object' || part === null || Array.isArray(part)) return part;
      const kind: unknown = Object.getPrototypeOf(part);
      if (kind !== Object.prototype && kind !== null) {
        throw new TypeError('A family with such an argument needs a key function.');
      }
      return Object.fromEntries(Object.entries(part).toSorted(([a], [b]) => (a < b ? -1 : 1)));
    }) ?? ''
  );
}
