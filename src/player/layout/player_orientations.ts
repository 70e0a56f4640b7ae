import type { DeviceOrientation } from '../../platform/orientation/prefer_orientations.ts';

const TABLET_SHORTEST_SIDE = 600;

/** In logical pixels. */
export interface LayoutSize {
  readonly width: number;
  readonly height: number;
}

export function isTabletSize({ width, height }: LayoutSize): boolean {
  return Math.min(width, height) >= TABLET_SHORTEST_SIDE;
}

/** How a phone is held while it shows the player; none where the player leaves it free. */
export function playerOrientationsFor(size: LayoutSize): readonly DeviceOrientation[] | undefined {
  return isTabletSize(size) ? undefined : ['landscapeLeft', 'landscapeRight'];
}

/** How a phone is held outside of full screen. */
export function exitFullscreenOrientations(
  size: LayoutSize,
  hasDockedLivePanel: boolean,
): readonly DeviceOrientation[] | undefined {
  if (isTabletSize(size)) return undefined;
  return hasDockedLivePanel ? ['portraitUp', 'landscapeLeft', 'landscapeRight'] : ['portraitUp'];
}
