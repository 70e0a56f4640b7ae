/** Finds names in bytes without making texts of them: most tags of a guide are of no interest. */
export class ElementNames {
  private readonly byLength: { readonly name: string; readonly bytes: Uint8Array }[][] = [];

  constructor(names: readonly string[]) {
    for (const name of names) {
      const bytes = new TextEncoder().encode(name);
      (this.byLength[bytes.length] ??= []).push({ name, bytes });
    }
  }

  find(bytes: Uint8Array, start: number, end: number): string | undefined {
    const candidates = this.byLength[end - start];
    if (!candidates) return undefined;
    for (const candidate of candidates) {
      if (holdsAt(bytes, start, candidate.bytes)) return candidate.name;
    }
    return undefined;
  }
}

/** Whether these bytes stand there. */
export function holdsAt(bytes: Uint8Array, at: number, expected: Uint8Array): boolean {
  for (let index = 0; index < expected.length; index++) {
    if (bytes[at + index] !== expected[index]) return false;
  }
  return true;
}
