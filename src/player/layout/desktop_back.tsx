import type { ReactNode } from 'react';
import { BackNavigationScope } from '../../orvy_design/shells/desktop/back_navigation_scope.tsx';
import type { LayerProps } from '../scaffold/layer_props.ts';

interface DesktopBackProps extends LayerProps {
  readonly children: ReactNode;
}

/** Escape and the mouse lead out of full screen first, and then out of the player. */
export function DesktopBack({ player, inputs, children }: DesktopBackProps) {
  const goBack = (): void => {
    if (player.view.isFullscreen) player.fullscreen.toggleFullscreen();
    else if (!inputs.embedded) inputs.onExit();
  };
  return <BackNavigationScope onBack={goBack}>{children}</BackNavigationScope>;
}
