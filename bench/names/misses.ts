const SHOWN = 3;

/** What went wrong, by where. */
export class Misses {
  private readonly found = new Map<string, string[]>();

  add(where: string, what: string): void {
    this.found.set(where, [...(this.found.get(where) ?? []), what]);
  }

  /** A line for each place, with some examples. */
  tell(): void {
    for (const [where, all] of this.found)
      console.log(`  ${where}: ${all.length}, ${all.slice(0, SHOWN).join(', ')}`);
  }
}
