import { hostProvider } from '../core/environment/host_provider.ts';
import { limitWait } from '../core/environment/limit_wait.ts';
import { timerProvider } from '../core/environment/timer.ts';
import { selectedProfileIdProvider } from '../core/session/selected_profile_id.ts';
import { applicationSupportPathProvider } from '../core/storage/application_support_path.ts';
import { railProfileAvatarKey } from '../orvy_design/shells/tv/tv_side_nav.tsx';
import { Notifier, notifierProvider, type Reader } from '../platform/providers/providers.ts';

const FILE_NAME = 'orvy_rail_avatar.png';
const PIXEL_RATIO = 2;
const DRAWING_LIMIT_MS = 250;

class RailAvatarPathNotifier extends Notifier<string | undefined> {
  build(): string | undefined {
    // Nobody is to be shown with the face of whoever watched before.
    this.ref.watch(selectedProfileIdProvider);
    return undefined;
  }

  set(path: string): void {
    this.state = path;
  }
}

/** The picture of who watches, as a file for a player outside of the app; the last one that was made of the profile. */
export const railAvatarPathProvider = notifierProvider<string | undefined, RailAvatarPathNotifier>(
  RailAvatarPathNotifier,
);

/** Never fails: without a new picture the last one stays. */
export async function captureRailAvatar(providers: Reader): Promise<void> {
  const path = await storeRailAvatar(providers);
  if (path !== undefined) providers.read(railAvatarPathProvider.notifier).set(path);
}

/** The path of a new file; none when there is nobody to picture, or no picture came of it. */
export async function storeRailAvatar(providers: Reader): Promise<string | undefined> {
  try {
    const startTimer = providers.read(timerProvider);
    const image = await limitWait(startTimer, DRAWING_LIMIT_MS, renderRailAvatarPng());
    if (!image) return undefined;
    const path = `${await providers.read(applicationSupportPathProvider)()}/${FILE_NAME}`;
    await providers.read(hostProvider).files.write(path, image);
    return path;
  } catch (error) {
    console.warn('[Orvy][rail] profile avatar capture failed:', error);
    return undefined;
  }
}

/** What the rail shows of the profile. */
async function renderRailAvatarPng(): Promise<Uint8Array | undefined> {
  const drawing = document.getElementById(railProfileAvatarKey)?.querySelector('svg');
  if (!drawing) return undefined;
  const image = new Image();
  const text = new XMLSerializer().serializeToString(drawing);
  image.src = `data:image/svg+xml,${encodeURIComponent(text)}`;
  await image.decode();
  const canvas = document.createElement('canvas');
  canvas.width = image.width * PIXEL_RATIO;
  canvas.height = image.height * PIXEL_RATIO;
  canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height);
  const png = await new Promise<Blob | null>((resolve) => {
    canvas.toBlob(resolve);
  });
  return png ? new Uint8Array(await png.arrayBuffer()) : undefined;
}
