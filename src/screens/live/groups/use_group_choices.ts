import { useState } from 'react';
import {
  liveGroupVisibilityProvider,
  setLiveGroupOrderProvider,
  setLiveGroupsVisibilityProvider,
  setLiveGroupVisibilityProvider,
} from '../../../live/groups/live_group_preferences.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import type { LiveGroup } from '../../../sources/offer/live_channel.ts';
import { sourceIdOf } from '../../../sources/records/source_id.ts';
import { useErrorSnackBar } from '../../use_error_snack_bar.ts';
import type { LiveGroupsSourceEntry } from './live_groups_source_entry.ts';

export interface GroupChoices {
  readonly groups: readonly LiveGroup[];
  readonly isVisible: (group: LiveGroup) => boolean;
  readonly setVisible: (group: LiveGroup, visible: boolean) => void;
  /** Whatever is searched for. */
  readonly setAllVisible: (visible: boolean) => void;
  readonly reorder: (groups: readonly LiveGroup[]) => void;
}

/** What people make of a source's groups: seen at once, and kept. What can't be kept is told, and taken back. */
export function useGroupChoices(entry: LiveGroupsSourceEntry): GroupChoices {
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  const [visibility, setVisibility] = useState(entry.visibility);
  const [groups, setGroups] = useState(entry.groups);
  const sourceId = sourceIdOf(entry.sourceId);

  const keep = async (saving: Promise<void>, takeBack: () => Promise<void>): Promise<void> => {
    try {
      await saving;
    } catch (error) {
      showErrorSnackBar(error);
      await takeBack();
    }
  };
  const readVisibility = async (): Promise<void> =>
    setVisibility(await providers.read(liveGroupVisibilityProvider(sourceId).future));
  return {
    groups,
    isVisible: ({ key }) => visibility.get(key) !== false,
    setVisible({ key: groupKey }, visible) {
      setVisibility(new Map(visibility).set(groupKey, visible));
      const change = { sourceId, groupKey, visible };
      void keep(providers.read(setLiveGroupVisibilityProvider)(change), readVisibility);
    },
    setAllVisible(visible) {
      const all = new Map(entry.groups.map(({ key }) => [key, visible]));
      setVisibility(all);
      const change = { sourceId, visibility: all };
      void keep(providers.read(setLiveGroupsVisibilityProvider)(change), readVisibility);
    },
    reorder(moved) {
      setGroups(moved);
      const change = { sourceId, groupKeys: moved.map(({ key }) => key) };
      void keep(providers.read(setLiveGroupOrderProvider)(change), async () => setGroups(groups));
    },
  };
}
