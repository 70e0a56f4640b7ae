export type DeviceOrientation = 'portraitUp' | 'landscapeLeft' | 'landscapeRight';

/** Not in every browser, and refused on devices that can't be turned. */
interface LockableOrientation {
  lock?(orientation: 'portrait' | 'landscape' | 'any'): Promise<void>;
}

/** How the device may be held from now on; without an argument as its owner likes. */
export async function preferOrientations(
  orientations: readonly DeviceOrientation[] = [],
): Promise<void> {
  if (typeof screen === 'undefined') return;
  const mayStand = orientations.includes('portraitUp');
  const mayLie = orientations.some((orientation) => orientation !== 'portraitUp');
  const { orientation }: { orientation: LockableOrientation } = screen;
  const wanted = mayStand === mayLie ? 'any' : mayStand ? 'portrait' : 'landscape';
  try {
    await orientation.lock?.(wanted);
  } catch {
    // It is a wish: the player works however the device is held.
  }
}
