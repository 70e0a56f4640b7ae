const TABLET_SHORTEST_SIDE = 600;

/** In logical pixels. */
export interface LayoutSize {
  readonly width: number;
  readonly height: number;
}

/** Of the app's window. */
export function viewSize(): LayoutSize {
  return { width: window.innerWidth, height: window.innerHeight };
}

export function isTabletSize({ width, height }: LayoutSize): boolean {
  return Math.min(width, height) >= TABLET_SHORTEST_SIDE;
}
