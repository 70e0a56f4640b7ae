import type { Direction } from './geometry.ts';

/**
 * How a rule finds its target: `geometric` leaves the move to the geometry, `fixedEntry` takes the
 * region's best entry, `memory` the element focused last in it.
 */
export type RegionNavigationStrategy = 'geometric' | 'fixedEntry' | 'memory';

export interface RegionNavigationRule {
  readonly from: string;
  readonly to: string;
  readonly direction: Direction;
  readonly strategy: RegionNavigationStrategy;
}

export interface RegionNavigationConfig {
  readonly isEnabled: boolean;
  /** The first that fits holds; a move that none fits is left to the geometry. */
  readonly rules: readonly RegionNavigationRule[];
}

export const noRegionNavigation: RegionNavigationConfig = { isEnabled: false, rules: [] };

export const tvRegionNavigation: RegionNavigationConfig = {
  isEnabled: true,
  rules: [
    { from: 'tv-rail', to: 'tv-page', direction: 'right', strategy: 'memory' },
    { from: 'tv-page', to: 'tv-rail', direction: 'left', strategy: 'fixedEntry' },
    { from: 'tv-overlay', to: 'tv-overlay', direction: 'left', strategy: 'fixedEntry' },
    { from: 'tv-overlay', to: 'tv-overlay', direction: 'right', strategy: 'fixedEntry' },
    { from: 'tv-overlay', to: 'tv-overlay', direction: 'up', strategy: 'fixedEntry' },
    { from: 'tv-overlay', to: 'tv-overlay', direction: 'down', strategy: 'fixedEntry' },
    { from: 'tv-player-controls', to: 'tv-player-controls', direction: 'up', strategy: 'memory' },
    { from: 'tv-player-controls', to: 'tv-player-controls', direction: 'down', strategy: 'memory' },
  ],
};
