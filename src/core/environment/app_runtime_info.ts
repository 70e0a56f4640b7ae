import type { OperatingSystem } from '../../platform/host/device.ts';
import type { AppSurface } from './app_surface.ts';

interface RuntimeInfo {
  version?: string;
  versionAndBuild?: string;
  platformName?: OperatingSystem;
  /** For the app's own requests; the surface is part of it. */
  userAgent?: string;
  surface?: AppSurface;
  readonly isTvSurface: boolean;
  /** For the backend's "Accept-Language". */
  apiLanguage?: 'en' | 'fr';
  deviceId?: string;
}

/** What this process is. Each value is unset until the start-up has found it out. */
export const AppRuntimeInfo: RuntimeInfo = {
  get isTvSurface() {
    return this.surface === 'tv';
  },
};

/** To be called again whenever the surface changes. */
export function buildUserAgent(): void {
  const { versionAndBuild, platformName, isTvSurface } = AppRuntimeInfo;
  if (versionAndBuild === undefined) return;
  AppRuntimeInfo.userAgent = `Orvy/${versionAndBuild} (${platformName ?? 'unknown'}${isTvSurface ? 'tv' : ''})`;
}
