/*
 * Gathers what crash reports say of a build from its settings, its package identity and the
 * operating system. Texts from settings are trimmed first, since the later choices compare them
 * exactly. The channel then decides the environment, and the platform helps to decide the
 * distribution. A blank endpoint gives a config with enabled false instead of an error.
 */
import type { HostDevice } from '../../platform/host/device.ts';
import { buildSettings } from '../environment/build_settings.ts';
import { loadPackageIdentity } from '../environment/package_identity.ts';

export interface CrashReportConfig {
  readonly enabled: boolean;
  readonly dsn: string;
  readonly environment: 'production' | 'beta';
  readonly release: string;
  readonly dist: string;
  readonly platform: string;
  readonly distribution: string;
  readonly channel: string;
  readonly version: string;
  readonly buildNumber: string;
  readonly tracesSampleRate: number;
}

type CrashReportSettings = Pick<
  typeof buildSettings,
  'crashReportEndpoint' | 'distribution' | 'releaseChannel' | 'tracesSampleRate'
>;

const PLATFORMS = ['android', 'ios', 'macos', 'windows', 'linux', 'fuchsia'];
const FALLBACK_SAMPLE_RATE = 0.1;

export async function loadCrashReportConfig(
  device: HostDevice,
  settings: CrashReportSettings = buildSettings,
): Promise<CrashReportConfig> {
  const [{ version, buildNumber, versionAndBuild }, operatingSystem] = await Promise.all([
    loadPackageIdentity(device),
    device.operatingSystem(),
  ]);
  const dsn = settings.crashReportEndpoint.trim();
  const platform = normalisePlatformName(operatingSystem);
  // Needs the normalised platform: the fallbacks compare with lower-case names.
  const distribution = resolveDistribution(platform, settings.distribution);
  const channel = resolveReleaseChannel(settings.releaseChannel);
  return {
    enabled: dsn !== '',
    dsn,
    environment: releaseEnvironmentFor(channel),
    release: `orvy_app@${versionAndBuild}`,
    dist: `${platform}-${distribution}`,
    platform,
    distribution,
    channel,
    version,
    buildNumber,
    tracesSampleRate: resolveTracesSampleRate(settings.tracesSampleRate),
  };
}

function resolveReleaseChannel(text: string): string {
  return text.trim().toLowerCase() || 'stable';
}

/**
 * A setting wins. Without one, 'android' gives 'private' and 'linux' gives 'direct', while 'ios',
 * 'fuchsia' and 'unknown' end at 'store'.
 */
function resolveDistribution(platform: string, text: string): string {
  const distribution = text.trim().toLowerCase();
  if (distribution !== '') return distribution;
  if (platform === 'android') return 'private';
  return ['macos', 'windows', 'linux'].includes(platform) ? 'direct' : 'store';
}

function normalisePlatformName(text: string): string {
  const name = text.trim().toLowerCase();
  return PLATFORMS.includes(name) ? name : 'unknown';
}

/**
 * Only 'stable' counts as production; a misspelt channel is beta.
 */
function releaseEnvironmentFor(channel: string): CrashReportConfig['environment'] {
  return channel === 'stable' ? 'production' : 'beta';
}

/**
 * Number('') is 0, which would switch tracing off, so blank text becomes NaN and takes the
 * fallback. '2' gives 1, '-1' gives 0, and 'abc' or 'Infinity' give 0.1.
 */
function resolveTracesSampleRate(text: string): number {
  const rate = text.trim() === '' ? Number.NaN : Number(text);
  return Number.isFinite(rate) ? Math.min(Math.max(rate, 0), 1) : FALLBACK_SAMPLE_RATE;
}
