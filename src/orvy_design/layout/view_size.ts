import type { LayoutSize } from '../../player/layout/player_orientations.ts';

export function viewSize(): LayoutSize {
  return { width: window.innerWidth, height: window.innerHeight };
}
