import { isTyping } from '../../platform/screen/is_typing.ts';

const TABLET_SHORTEST_SIDE = 600;

/** In logical pixels. */
export interface LayoutSize {
  readonly width: number;
  readonly height: number;
}

// Outside of a browser there is no window.
const { window: view } = globalThis as { window?: Window };

let size: LayoutSize = { width: 0, height: 0 };

/** Of the app's window as it is without the device's keyboard. */
export const viewSize = (): LayoutSize => size;

function measure(): void {
  if (!view) return;
  const { innerWidth: width, innerHeight: height } = view;
  // A keyboard keeps the width: anything else turned or resized the window.
  const isSameWindow = isTyping() && width === size.width;
  size = { width, height: Math.max(height, isSameWindow ? size.height : 0) };
}

measure();
view?.addEventListener('resize', measure);

export function isTabletSize({ width, height }: LayoutSize): boolean {
  return Math.min(width, height) >= TABLET_SHORTEST_SIDE;
}
