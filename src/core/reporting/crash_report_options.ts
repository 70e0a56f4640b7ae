import type { BrowserOptions, browserTracingCoreIntegration } from '@sentry/browser';
import type { CrashReportConfig } from './crash_report_config.ts';
import { scrubBreadcrumb, scrubCrashEvent, scrubTransaction } from './scrub_crash_event.ts';

/**
 * Our own hooks report the same errors with their origin, and tell of pages and requests. These would
 * also tell what was clicked, by its label: the name of a channel, say.
 */
const REPLACED_INTEGRATIONS = new Set(['GlobalHandlers', 'BrowserApiErrors', 'Breadcrumbs']);

export function buildCrashReportOptions(
  config: CrashReportConfig,
  tracing: typeof browserTracingCoreIntegration,
): BrowserOptions {
  return {
    dsn: config.dsn,
    environment: config.environment,
    release: config.release,
    dist: config.dist,
    tracesSampleRate: config.tracesSampleRate,
    attachStacktrace: true,
    dataCollection: {
      userInfo: false,
      cookies: false,
      httpBodies: [],
      urlQueryParams: false,
    },
    // Spans that are sent one by one would pass by the hook for transactions.
    traceLifecycle: 'static',
    // It would write hosts into the errors themselves.
    enhanceFetchErrorMessages: false,
    integrations: (defaults) => [
      ...defaults.filter(({ name }) => !REPLACED_INTEGRATIONS.has(name)),
      // Our pages are no addresses of the browser: the router's observer tells of them.
      tracing({ instrumentPageLoad: false, instrumentNavigation: false }),
    ],
    beforeSend: scrubCrashEvent,
    beforeSendTransaction: scrubTransaction,
    beforeBreadcrumb: scrubBreadcrumb,
  };
}
