import { isTabletSize, type LayoutSize } from '../../orvy_design/layout/view_size.ts';

const PANEL_SHARE = 0.32;
const PANEL_WIDTHS = { least: 340, most: 440 };

/** How a channel shares the screen with its list: below the picture, beside it, or not at all. */
export type Docking = 'none' | 'portrait' | 'landscape';

interface Screen {
  readonly isFullscreen: boolean;
  readonly hasPanel: boolean;
  readonly size: LayoutSize;
}

export function dockingFor({ isFullscreen, hasPanel, size }: Screen): Docking {
  if (isFullscreen || !hasPanel) return 'none';
  if (size.height >= size.width) return 'portrait';
  return isTabletSize(size) ? 'landscape' : 'none';
}

export function dockedPanelWidth(screenWidth: number): number {
  return Math.min(PANEL_WIDTHS.most, Math.max(PANEL_WIDTHS.least, screenWidth * PANEL_SHARE));
}
