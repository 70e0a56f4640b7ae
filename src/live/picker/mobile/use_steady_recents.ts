import { useState } from 'react';
import { sameValue } from '../../../platform/providers/providers.ts';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { idsOf } from '../live_channel_selection.ts';

/** The recent channels in an order that stays while they are shown, though each play puts one on top. */
export function useSteadyRecents(
  recents: readonly LiveChannel[],
  isShown: boolean,
): readonly LiveChannel[] {
  const [order, setOrder] = useState<readonly string[]>([]);
  const present = isShown ? orderRecentChannels(idsOf(recents), order) : [];
  if (!sameValue(present, order)) setOrder(present);
  if (!isShown) return recents;
  const byId = new Map(recents.map((channel) => [channel.id, channel]));
  return present.map((id) => byId.get(id)).filter((channel) => channel !== undefined);
}

/** Those that were there keep their places; new ones follow. */
export function orderRecentChannels(
  ids: readonly string[],
  shown: readonly string[],
): readonly string[] {
  return [...shown.filter((id) => ids.includes(id)), ...ids.filter((id) => !shown.includes(id))];
}
