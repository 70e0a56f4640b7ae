export interface ErrorDetails {
  readonly extras?: Readonly<Record<string, unknown>>;
  readonly message?: string;
  readonly tags?: Readonly<Record<string, string>>;
  readonly fingerprint?: readonly string[];
}

/** The one way to report a caught error. Nothing is sent while crash reports are off. */
export function reportHandledError(_error: unknown, _details: ErrorDetails = {}): void {}

/** Reports an error by the place that caught it. */
export const AppErrorReporter = {
  report(
    error: unknown,
    origin: string,
    { fatal = false, extras }: { fatal?: boolean; extras?: ErrorDetails['extras'] } = {},
  ): void {
    reportHandledError(error, {
      tags: { operation: origin, ...(fatal && { fatal: 'true' }) },
      ...(extras && { extras }),
    });
  },
};
