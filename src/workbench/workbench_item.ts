import type { ReactNode } from 'react';
import type { DeviceKind } from '../platform/host/device.ts';
import type { Host } from '../platform/host/host.ts';

/** What a component needs to be looked at. A file `x.workbench.tsx` beside it exports `items`. */
export interface WorkbenchItem {
  readonly name: string;
  /** Where it is used; all, when absent. */
  readonly surfaces?: readonly DeviceKind[];
  /** Drawn with the look of the surface, inside a `ProviderScope` that knows the host. */
  render(surroundings: WorkbenchSurroundings): ReactNode;
}

export interface WorkbenchSurroundings {
  readonly host: Host;
  readonly surface: DeviceKind;
}
