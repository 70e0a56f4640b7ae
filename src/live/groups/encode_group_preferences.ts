import type { JsonObject } from '../../platform/json/json_object.ts';

/** The entry that holds the order; all others are groups. */
export const GROUP_ORDER_ENTRY = '__order__';

/** Which groups of a live source are shown, and in what order, as one document. */
export function encodeGroupPreferences(
  visibility: ReadonlyMap<string, boolean>,
  order: readonly string[],
): JsonObject {
  return Object.fromEntries<unknown>([
    ...visibility,
    ...(order.length > 0 ? [[GROUP_ORDER_ENTRY, [...order]] as const] : []),
  ]);
}
