import type { Navigation } from '../../platform/navigator/router.ts';
import { crashReportsRunning, withCrashClient } from './crash_reports.ts';

/** For every router: tells crash reports which pages came before an error. */
export const crashReportNavigatorObservers = [observeNavigation];

/** By the patterns of their routes: ids of titles can hold addresses with passwords. */
function observeNavigation({ action, from, to }: Navigation): void {
  if (!crashReportsRunning()) return;
  void withCrashClient((client) => {
    client.addBreadcrumb({
      type: 'navigation',
      category: 'navigation',
      data: { action, from: from.pattern, to: to.pattern },
    });
    const connection = client.getClient();
    if (connection) {
      client.startBrowserTracingNavigationSpan(connection, { name: to.pattern, op: 'navigation' });
    }
  });
}
