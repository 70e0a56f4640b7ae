import { MethodChannel } from '../../platform/channels/method_channel.ts';
import type { Host } from '../../platform/host/host.ts';
import {
  asyncProvider,
  Notifier,
  notifierProvider,
  provider,
  type Reader,
} from '../../platform/providers/providers.ts';
import { appSettingsProvider } from '../settings/app_settings_notifier.ts';
import { AppSurface } from './app_surface.ts';
import { hostProvider } from './host_provider.ts';

/** What the app runs on. To ask again, invalidate it. */
export const surfaceDetectionProvider = asyncProvider<AppSurface>(async (ref) => {
  // A change of the override, or settings that load after all, have it asked again.
  ref.watch(appSettingsProvider, ({ value, hasError }) => [value?.surfaceOverride, hasError]);
  // Without settings a TV is still a TV: its remote has to reach the button that tries again.
  const settings = ref.read(appSettingsProvider).future.catch(() => undefined);
  const [surface] = await Promise.all([detectSurface(ref.watch(hostProvider)), settings]);
  console.log(`[Orvy] Surface resolved: ${AppSurface.print(surface)} (auto-detected)`);
  return surface;
});

/** The surface that was applied last; serves while none is detected. */
export class FallbackSurfaceNotifier extends Notifier<AppSurface> {
  build(): AppSurface {
    return 'mobile';
  }

  set(surface: AppSurface): void {
    this.state = surface;
  }
}

export const fallbackSurfaceProvider = notifierProvider(FallbackSurfaceNotifier);

/** The surface that holds now, whether it is detected or not. */
export const appSurfaceProvider = provider(
  (ref) => ref.watch(surfaceDetectionProvider).value ?? ref.watch(fallbackSurfaceProvider),
);

export function appSurfaceOf(providers: Reader): AppSurface {
  return providers.read(appSurfaceProvider);
}

async function detectSurface(host: Host): Promise<AppSurface> {
  const device = new MethodChannel(host, 'app.orvy/device');
  const [isTv, kind] = await Promise.all([device.invoke('isAndroidTv'), host.device.kind()]);
  if (isTv === true) return 'tv';
  return kind === 'desktop' ? 'desktop' : 'mobile';
}
