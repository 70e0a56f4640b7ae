import type { HostHttp } from '../../platform/host/http.ts';
import type { AppSurface } from '../environment/app_surface.ts';
import type * as CrashClient from './crash_client.ts';
import type { CrashReportConfig } from './crash_report_config.ts';
import { buildCrashReportOptions } from './crash_report_options.ts';
import { crashReportTransport } from './crash_report_transport.ts';

const CLOSE_MS = 2_000;

let service: { readonly config: CrashReportConfig; readonly http: HostHttp } | undefined;
let running = false;
let lastSurface: AppSurface | undefined;
let tasks = Promise.resolve();

export function crashReportsRunning(): boolean {
  return running;
}

/** Comes before all else here. It neither loads nor sends anything. */
export function configureCrashReports(config: CrashReportConfig, http: HostHttp): void {
  service = { config, http };
}

/** Starts or ends the service as the user wishes; a build without an endpoint has none. */
export async function applyCrashReportsSetting(wanted: boolean): Promise<void> {
  if (!service?.config.enabled || wanted === running) return;
  const { config, http } = service;
  running = wanted;
  if (!wanted) {
    await withCrashClient((client) => client.close(CLOSE_MS));
    return;
  }
  const started = withCrashClient((client) => {
    client.init({
      ...buildCrashReportOptions(config, client.browserTracingCoreIntegration),
      transport: crashReportTransport(http, client.createTransport),
    });
  });
  void applyCrashReportScope();
  if (lastSurface) void setCrashReportSurface(lastSurface);
  await started;
}

/** What every report says about this installation. */
export async function applyCrashReportScope(): Promise<void> {
  if (!running || !service?.config.enabled) return;
  const { platform, distribution, channel, version, buildNumber, release, dist } = service.config;
  const identity = {
    platform,
    distribution,
    release_channel: channel,
    app_version: version,
    build_number: buildNumber,
  };
  await withCrashClient((client) => {
    const scope = client.getGlobalScope();
    scope.setTags({ ...identity, dist, surface: 'unknown' });
    scope.setLevel('error');
    scope.setContext('orvy_app', { ...identity, release, dist });
  });
}

/** Remembered also while the service is off, for a later start. */
export async function setCrashReportSurface(surface: AppSurface): Promise<void> {
  lastSurface = surface;
  if (!running) return;
  await withCrashClient((client) => {
    const scope = client.getGlobalScope();
    scope.setTag('surface', surface);
    scope.setContext('orvy_surface', { surface });
  });
}

/** Work with the client is done in the order in which it was asked for, and never fails its caller. */
export function withCrashClient(work: (client: typeof CrashClient) => unknown): Promise<void> {
  tasks = workAfter(tasks, work);
  return tasks;
}

async function workAfter(
  earlier: Promise<void>,
  work: (client: typeof CrashClient) => unknown,
): Promise<void> {
  await earlier;
  try {
    await work(await import('./crash_client.ts'));
  } catch (error) {
    console.error('[Orvy] Crash reports failed:', error);
  }
}
