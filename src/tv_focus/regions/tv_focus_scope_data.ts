import type { FocusHistory } from './focus_history.ts';
import type { FocusRegionRegistry } from './focus_region_registry.ts';

/** What the focus scope around the app knows of its elements; nothing off TV. */
export interface TvFocusScopeData {
  readonly registry?: FocusRegionRegistry;
  readonly history?: FocusHistory;
}
