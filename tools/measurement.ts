/**
 * A figure that Orvy promises. `npm run bench` calls `measure` of each `bench/*.bench.ts`. Figures
 * are ratios or counts of one run, so that they hold on every machine.
 */
export interface Measurement {
  readonly name: string;
  readonly value: number;
  /** Written behind the figure, like "ms" or "%". */
  readonly unit: string;
  readonly atMost?: number;
  readonly atLeast?: number;
}

export interface MeasurementOptions {
  /** Minutes instead of seconds, for what only shows after a while. */
  readonly long: boolean;
}

export type Measure = (options: MeasurementOptions) => Promise<readonly Measurement[]>;
