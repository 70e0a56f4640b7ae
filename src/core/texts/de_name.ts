const BEGINS_WITH_VOWEL = /^[aeiouàâäéèêëîïôöûü]/i;

/** "de Paula", but "d’Anna". */
export function deName(name: string): string {
  return BEGINS_WITH_VOWEL.test(name) ? `d’${name}` : `de ${name}`;
}
