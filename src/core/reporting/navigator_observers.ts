import type { Navigation } from '../../platform/navigator/router.ts';
import { crashReportsRunning, withCrashClient } from './crash_reports.ts';
import { scrubText } from './redaction/scrub_text.ts';

/** For every router: tells crash reports which pages came before an error. */
export const crashReportNavigatorObservers = [observeNavigation];

function observeNavigation({ action, from, to }: Navigation): void {
  if (!crashReportsRunning()) return;
  const name = scrubRouteName(to.path);
  void withCrashClient((client) => {
    client.addBreadcrumb({
      type: 'navigation',
      category: 'navigation',
      data: { action, from: scrubRouteName(from.path), to: name },
    });
    const connection = client.getClient();
    if (connection) {
      client.startBrowserTracingNavigationSpan(connection, { name, op: 'navigation' });
    }
  });
}

function scrubRouteName(path: string): string {
  const name = path.trim();
  return name === '' ? path : scrubText(name);
}
