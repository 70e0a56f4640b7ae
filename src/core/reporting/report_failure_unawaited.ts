import { AppErrorReporter } from './report_handled_error.ts';

/** For what nobody waits for: a failure is reported under the name of the operation. */
export function reportFailureUnawaited(running: Promise<unknown>, operation: string): void {
  running.catch((error: unknown) => AppErrorReporter.report(error, operation));
}
