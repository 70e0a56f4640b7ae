/*
 * Hands caught errors to the crash client together with scrubbed tags, context and fingerprint.
 * Details are prepared first, then applied in a scope of their own, so they don't stick to later
 * errors. The reporter object below is a thin layer that turns the place of the catch into a tag.
 */
import { crashReportsRunning, withCrashClient } from './crash_reports.ts';
import { scrubText } from './redaction/scrub_text.ts';
import { scrubMap } from './redaction/scrub_value.ts';

const EXTRAS_NEVER_SENT = new Set([
  'candidate_id',
  'channel_name',
  'content_id',
  'source_id',
  'source_name',
]);

export interface ErrorDetails {
  readonly extras?: Readonly<Record<string, unknown>>;
  readonly message?: string;
  readonly tags?: Readonly<Record<string, string>>;
  /** Tells errors apart that the service would take for one. */
  readonly fingerprint?: readonly string[];
}

/** The one way to report a caught error. Nothing is sent while crash reports are off. */
export function reportHandledError(error: unknown, details: ErrorDetails = {}): void {
  // Checked first, so nothing is scrubbed or built while reports are off.
  if (!crashReportsRunning()) return;
  const { message, tags = {}, fingerprint = [] } = details;
  const extras = Object.entries(details.extras ?? {}).filter(
    ([key]) => !EXTRAS_NEVER_SENT.has(key),
  );
  // Extras are spread last: one named "message" would replace the message.
  const context = {
    ...(message !== undefined && { message: scrubText(message) }),
    ...scrubMap(Object.fromEntries(extras)),
  };
  // Not awaited, so the caller goes on without learning how the sending went.
  void withCrashClient((client) =>
    client.withScope((scope) => {
      scope.setLevel('error');
      if (fingerprint.length > 0) {
        // The default entry keeps the service's own grouping and the names only split it further;
        // without it all failures of one provider would fall together.
        scope.setFingerprint(['{{ default }}', ...fingerprint.map(scrubText)]);
      }
      for (const [key, value] of Object.entries(tags)) scope.setTag(key, scrubText(value));
      if (Object.keys(context).length > 0) scope.setContext('orvy_handled_error', context);
      client.captureException(error);
    }),
  );
}

/** Reports an error by the place that caught it. */
export const AppErrorReporter = {
  report(
    error: unknown,
    origin: string,
    { fatal = false, extras }: { fatal?: boolean; extras?: ErrorDetails['extras'] } = {},
  ): void {
    const tags = { operation: origin, ...(fatal && { fatal: 'true' }) };
    reportHandledError(error, { tags, ...(extras && { extras }) });
  },
};
