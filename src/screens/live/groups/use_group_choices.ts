/*
 * Ties a GroupChoices object to React: one hook creates it and feeds it newer entries, the other
 * lets a row follow a single group.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useErrorSnackBar } from '../../../orvy_design/pages/use_error_snack_bar.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import type { LiveGroup } from '../../../sources/offer/live_channel.ts';
import { GroupChoices } from './group_choices.ts';
import type { LiveGroupsSourceEntry } from './live_groups_source_entry.ts';

export function useGroupChoices(entry: LiveGroupsSourceEntry): GroupChoices {
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  // The initializer runs once, so rows keep subscribing to the same object; a later entry reaches
  // it through show.
  const [choices] = useState(() => new GroupChoices(providers, entry, showErrorSnackBar));
  useEffect(() => choices.show(entry), [choices, entry]);
  return choices;
}

/** Redraws one row of hundreds. */
export function useIsGroupVisible(choices: GroupChoices, group: LiveGroup): boolean {
  // The snapshot is a boolean, so a notification redraws the row only when its own answer flips.
  return useSyncExternalStore(choices.subscribe, () => choices.isVisible(group));
}
