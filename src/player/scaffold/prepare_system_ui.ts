import type { AppSurface } from '../../core/environment/app_surface.ts';
import type { LayoutSize } from '../../orvy_design/layout/view_size.ts';
import type { Host } from '../../platform/host/host.ts';
import { preferOrientations } from '../../platform/orientation/prefer_orientations.ts';
import { playerOrientationsFor } from './player_orientations.ts';

/** Turns a phone and gives the picture its whole screen. A desktop's window stays as it stands. */
export async function prepareSystemUiForPlayback(
  { window }: Pick<Host, 'window'>,
  surface: AppSurface,
  viewSize: () => LayoutSize,
): Promise<void> {
  if (surface !== 'mobile') return;
  await preferOrientations(playerOrientationsFor(viewSize()));
  await window.setFullScreen(true);
}
