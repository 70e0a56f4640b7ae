import type { Measurement } from '../../tools/measurement.ts';

/** How much goes right of each kind of question, against the least that must. */
export class Shares {
  private readonly counts = new Map<string, { all: number; right: number }>();

  constructor(private readonly limits: Readonly<Record<string, number>>) {}

  count(what: string, isRight: boolean): void {
    const { all, right } = this.counts.get(what) ?? { all: 0, right: 0 };
    this.counts.set(what, { all: all + 1, right: right + Number(isRight) });
  }

  /** A kind that was never asked for fails, too. */
  measurements(name: string): Measurement[] {
    return Object.entries(this.limits).map(([what, atLeast]) => {
      const { all, right } = this.counts.get(what) ?? { all: 1, right: 0 };
      return { name: `${name}: ${what}`, value: (100 * right) / all, unit: '%', atLeast };
    });
  }
}
