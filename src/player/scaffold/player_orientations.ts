import { isTabletSize, type LayoutSize } from '../../orvy_design/layout/view_size.ts';
import type { DeviceOrientation } from '../../platform/orientation/prefer_orientations.ts';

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
