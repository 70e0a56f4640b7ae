/*
 * Wraps an example in the theme and focus scopes that the app's components expect. Just `tv`
 * switches them to the TV layout; mobile and desktop get the same scopes and differ by their size
 * elsewhere.
 */
import type { ReactNode } from 'react';
import { ThemeScope } from '../orvy_design/theme/theme_scope.tsx';
import type { DeviceKind } from '../platform/host/device.ts';
import { TvFocusScope } from '../tv_focus/scope/tv_focus_scope.tsx';
import { TvShellRegionView } from '../tv_focus/scope/tv_shell_region_view.tsx';

/** The look of a surface, and on TV its remote control. */
export function OnSurface({ surface, children }: { surface: DeviceKind; children: ReactNode }) {
  const isTv = surface === 'tv';
  return (
    <ThemeScope isTvLayout={isTv}>
      <TvFocusScope isTv={isTv}>
        <TvShellRegionView>{children}</TvShellRegionView>
      </TvFocusScope>
    </ThemeScope>
  );
}
