import type { Direction } from './geometry.ts';

/**
 * How a rule finds its target: `geometric` leaves the move to the geometry, `fixedEntry` takes the
 * region's best entry, `memory` the element focused last in it.
 */
type RegionNavigationStrategy = 'geometric' | 'fixedEntry' | 'memory';

/** Where an arrow key leads from the edge of a region. */
interface RegionNavigationRule {
  readonly from: string;
  readonly to: string;
  readonly direction: Direction;
  readonly strategy: RegionNavigationStrategy;
}

/** The first that fits holds. */
export const tvNavigationRules: readonly RegionNavigationRule[] = [
  { from: 'tv-rail', to: 'tv-page', direction: 'right', strategy: 'memory' },
  { from: 'tv-page', to: 'tv-rail', direction: 'left', strategy: 'fixedEntry' },
  { from: 'tv-overlay', to: 'tv-overlay', direction: 'left', strategy: 'fixedEntry' },
  { from: 'tv-overlay', to: 'tv-overlay', direction: 'right', strategy: 'fixedEntry' },
  { from: 'tv-overlay', to: 'tv-overlay', direction: 'up', strategy: 'fixedEntry' },
  { from: 'tv-overlay', to: 'tv-overlay', direction: 'down', strategy: 'fixedEntry' },
  { from: 'tv-player-controls', to: 'tv-player-controls', direction: 'up', strategy: 'memory' },
  { from: 'tv-player-controls', to: 'tv-player-controls', direction: 'down', strategy: 'memory' },
];
