import type { Host } from '../host/host.ts';

/**
 * Long work of the app's own code that needs no page. Request, progress and result are plain data;
 * errors come back with their class when it is registered.
 */
export interface Job<Request, Progress, Result> {
  readonly name: string;
  readonly run: (
    host: Host,
    request: Request,
    progress: (value: Progress) => void,
    signal: AbortSignal,
  ) => Promise<Result>;
}

/** A job whose types only its caller knows, as a list of jobs holds it. */
export type AnyJob = Job<never, unknown, unknown>;

export function defineJob<Request, Progress, Result>(
  name: string,
  run: Job<Request, Progress, Result>['run'],
): Job<Request, Progress, Result> {
  return { name, run };
}
