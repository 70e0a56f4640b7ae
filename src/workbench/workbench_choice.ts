import type { DeviceKind } from '../platform/host/device.ts';
import type { WorkbenchItem } from './workbench_item.ts';

export const SURFACE_SIZES = {
  tv: { width: 960, height: 540 },
  mobile: { width: 390, height: 844 },
  desktop: { width: 1280, height: 800 },
} as const satisfies Record<DeviceKind, { width: number; height: number }>;

export const SURFACES = Object.keys(SURFACE_SIZES) as readonly DeviceKind[];

export interface WorkbenchChoice {
  readonly item: WorkbenchItem | undefined;
  readonly surface: DeviceKind;
  /** Fills the window, for pictures at a size of its own. */
  readonly alone: boolean;
}

/** The choice lies in the address, so that a reload or a test finds it again. */
export function readChoice(address: string, items: readonly WorkbenchItem[]): WorkbenchChoice {
  const query = new URL(address).searchParams;
  const item = items.find(({ name }) => name === query.get('item')) ?? items[0];
  const surfaces = item?.surfaces ?? SURFACES;
  const surface = surfaces.find((name) => name === query.get('surface')) ?? surfaces[0] ?? 'tv';
  return { item, surface, alone: query.has('alone') };
}

export function addressOf({ item, surface, alone }: WorkbenchChoice): string {
  const query = new URLSearchParams({ item: item?.name ?? '', surface });
  if (alone) query.set('alone', '');
  return `?${query.toString()}`;
}
