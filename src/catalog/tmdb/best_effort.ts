import { reportHandledError } from '../../core/reporting/report_handled_error.ts';

/** For what a title can do without: none when it fails, which is reported. */
export async function bestEffort<Result>(
  origin: string,
  extras: Readonly<Record<string, unknown>>,
  work: () => Promise<Result>,
): Promise<Result | undefined> {
  try {
    return await work();
  } catch (error) {
    reportHandledError(error, {
      tags: { error_origin: origin },
      extras: { ...extras, best_effort: true },
    });
    return undefined;
  }
}
