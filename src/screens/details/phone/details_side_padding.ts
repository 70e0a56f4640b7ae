import { useViewSize } from '../../../orvy_design/layout/use_view_size.ts';
import { isTabletSize, type LayoutSize, viewSize } from '../../../orvy_design/layout/view_size.ts';

const EDGE = 16;
const COLUMN_WIDTH = 760;

/** Left and right, in logical pixels: tablets keep their texts to a column in the middle. */
export function detailsSidePadding(size: LayoutSize): number {
  return EDGE + (isTabletSize(size) ? Math.max(0, (size.width - COLUMN_WIDTH) / 2) : 0);
}

export function useDetailsSidePadding(): number {
  return detailsSidePadding(useViewSize(viewSize));
}
