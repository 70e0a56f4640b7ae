/*
 * Wraps the host's HTTP access so that requests leave a breadcrumb while crash reports run;
 * answers and errors reach the caller unchanged.
 */
import type { HostHttp, HttpRequest } from '../../platform/host/http.ts';
import { provider } from '../../platform/providers/providers.ts';
import { hostProvider } from '../environment/host_provider.ts';
import { crashReportsRunning, withCrashClient } from '../reporting/crash_reports.ts';

/** The requests of the app itself. A crash report tells which ones came before. */
export const httpClientProvider = provider((ref) => leavingTraces(ref.watch(hostProvider).http));

function leavingTraces(http: HostHttp): HostHttp {
  return {
    async send(request, signal) {
      try {
        const response = await http.send(request, signal);
        leaveTrace(request, response.status);
        return response;
      } catch (error) {
        // Without an answer there is no status; the trace still shows that the request was tried.
        leaveTrace(request);
        throw error;
      }
    },
  };
}

function leaveTrace({ method = 'GET', url }: HttpRequest, status?: number): void {
  if (!crashReportsRunning()) return;
  const data = { method, url, status_code: status };
  // Not awaited, so the request's answer doesn't wait for the crash client.
  void withCrashClient((client) => client.addBreadcrumb({ type: 'http', category: 'http', data }));
}
