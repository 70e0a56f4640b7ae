import { parseLocation } from '../../platform/navigator/location.ts';
import type { FocusHistory } from './focus_history.ts';
import type { FocusNode } from './focus_node.ts';
import type { TvFocusScopeData } from './tv_focus_scope_data.ts';

/** Puts the focus back on a sensible element after a navigation. */
export class TvFocusRegistry {
  private currentLocation = '';
  private readonly listeners = new Set<() => void>();

  constructor(private readonly focusedNode: () => FocusNode | undefined) {}

  get location(): string {
    return this.currentLocation;
  }

  setRoute(location: string): void {
    if (location === this.currentLocation) return;
    this.currentLocation = location;
    for (const listener of this.listeners) listener();
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /**
   * Makes sure that something has the focus, and tells whether it has. What has it keeps it, unless
   * forced; only the rail gives it up when the page has nothing to remember.
   */
  restoreFocus({ registry, history }: TvFocusScopeData, force = false): boolean {
    const remembered = this.findRemembered(history);
    const pageNode = registry?.bestNode('tv-page');
    const focused = force ? undefined : this.focusedNode();
    if (focused) {
      if (registry?.regionOf(focused) === 'tv-rail' && !remembered) pageNode?.focus();
      return true;
    }
    const target = remembered ?? pageNode ?? registry?.bestNode('tv-rail');
    target?.focus();
    return target !== undefined;
  }

  /** True once the focus has settled outside of the rail; until then to be called each frame. */
  restoreFocusForRoute({ registry, history }: TvFocusScopeData): boolean {
    const isInRail = (node: FocusNode) => registry?.regionOf(node) === 'tv-rail';
    const focused = this.focusedNode();
    if (focused && !isInRail(focused)) return true;
    const remembered = this.findRemembered(history);
    const target = remembered && !isInRail(remembered) ? remembered : registry?.bestNode('tv-page');
    target?.focus();
    return false;
  }

  private findRemembered(history: FocusHistory | undefined): FocusNode | undefined {
    if (this.currentLocation === '') return undefined;
    return history?.lastForRoute(parseLocation(this.currentLocation).path);
  }
}
