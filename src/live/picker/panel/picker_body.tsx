/*
 * Holds the two choices that decide which channels the picker shows: the key of a group and the
 * text of a search. The groups come from the catalogue index, with the viewer's own channels in
 * front. The key leads to a group and the group to its channels, which the settled text then
 * filters, so a search stays within the chosen group. What is left goes to the channel list, and
 * its pick goes to the caller.
 */
import searchIcon from '@material-symbols/svg-400/rounded/search.svg';
import { useMemo, useState } from 'react';
import { useSettledText } from '../../../core/environment/use_settled_text.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { InputField } from '../../../orvy_design/controls/input_field.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { shownGroups } from '../../catalog/channel_labels.ts';
import { displayNamesById } from '../../catalog/display_names.ts';
import { createChannelFilter } from '../../catalog/filter_channels.ts';
import { favoriteLiveChannelsProvider } from '../../channels/favorite_live_channels.ts';
import { liveGroupChannelsProvider } from '../../channels/live_group_channels.ts';
import { liveCatalogIndexProvider } from '../../groups/live_catalog_index_provider.ts';
import { MY_CHANNELS_GROUP } from '../../groups/own_groups.ts';
import { idsOf, type LiveChannelSelection } from '../live_channel_selection.ts';
import { GroupColumn, type LivePickerGroupEntry } from './group_column.tsx';
import { PanelChannels } from './panel_channels.tsx';
import styles from './picker_body.module.css';

/**
 * In milliseconds. The searched text is part of the key of the channel list, so without a pause
 * each letter would filter again and mount a new list.
 */
const TYPING_PAUSE_MS = 180;
/**
 * One shared array: a literal in its place would be a new one at each render, and the memos that
 * depend on the list would be computed again each time.
 */
const NONE: readonly LiveChannel[] = [];

interface PickerBodyProps {
  readonly currentChannelId: string | undefined;
  /**
   * Only the first render reads it; a later change of this prop doesn't move the selection.
   */
  readonly initialGroupKey: string | undefined;
  /**
   * A pick from the viewer's own channels carries the ids of all of them in channelIds; for other
   * groups that is undefined.
   */
  readonly onPick: (selection: LiveChannelSelection) => void;
}

/** The groups, and the channels of one of them. */
export function PickerBody({ currentChannelId, initialGroupKey, onPick }: PickerBodyProps) {
  const { channels: texts } = useTexts();
  const isTv = useIsTvLayout();
  const [chosenKey, choose] = useState(initialGroupKey);
  const [text, setText] = useState('');
  const searched = useSettledText(text, TYPING_PAUSE_MS).trim();

  // Favourites that are still loading look like an empty list here, and hasValue tells the two
  // apart.
  const { value: favorites = NONE, hasValue } = useProvider(favoriteLiveChannelsProvider);
  const { groups, isWhole } = useGroupEntries(favorites.length);
  // A key that no group has, such as that of the viewer's own channels after the last star is
  // gone, leads to the first group. Without any groups this is undefined, which the code below
  // allows for.
  const group = groups.find(({ key }) => key === chosenKey) ?? groups[0];
  // The first star puts another one before it.
  if (hasValue && isWhole && group && group.key !== chosenKey) choose(group.key);
  const isOwn = group?.key === MY_CHANNELS_GROUP;
  // A hook has to run at each render, so this one is called for the viewer's own group too. What
  // it reads is then ignored in favour of the favourites.
  const read = useProvider(liveGroupChannelsProvider(isOwn ? '' : (group?.key ?? '')));
  const listed = isOwn ? favorites : (read.value ?? NONE);
  // A search doesn't rename what it finds.
  const displayNames = useMemo(() => displayNamesById(listed), [listed]);
  // Kept apart from the next step, so that a new text only runs the filter and doesn't build it
  // again.
  const filter = useMemo(() => createChannelFilter(listed), [listed]);
  const shown = useMemo(() => filter(searched), [filter, searched]);
  // The key of the channel list joins group and search, so a change of either mounts a new list,
  // which finds its opening row and first focus afresh. Loading counts only until a first value is
  // there; a later reload doesn't bring the loader back.
  return (
    <div className={styles.body}>
      <GroupColumn
        groups={groups}
        selectedKey={group?.key}
        hasChannels={shown.length > 0}
        onSelect={choose}
      />
      <div className={styles.channels}>
        {group && <p className={styles.count}>{texts.count(group.channelCount)}</p>}
        {!isTv && (
          <InputField
            className={styles.search}
            leadingIcon={searchIcon}
            hint={texts.searchHint}
            aria-label={texts.searchHint}
            value={text}
            onChange={({ target }) => setText(target.value)}
          />
        )}
        <PanelChannels
          key={`${group?.key}\n${searched}`}
          channels={shown}
          displayNames={displayNames}
          isLoading={!isOwn && read.isLoading && !read.hasValue}
          currentChannelId={currentChannelId}
          isSearch={searched !== ''}
          onPick={(channel) =>
            onPick({ channel, channelIds: isOwn ? idsOf(favorites) : undefined })
          }
        />
      </div>
    </div>
  );
}

/** The viewer's own channels, if any, before those of the sources. */
function useGroupEntries(favoriteCount: number) {
  const texts = useTexts();
  const groups = useProvider(liveCatalogIndexProvider).value?.groups;
  const entries = useMemo((): readonly LivePickerGroupEntry[] => {
    const own = {
      key: MY_CHANNELS_GROUP,
      label: texts.channels.myChannels,
      channelCount: favoriteCount,
      isOwn: true,
    };
    // Without favourites the entry is missing altogether, instead of standing there with a count
    // of 0.
    return [
      ...(favoriteCount > 0 ? [own] : []),
      ...shownGroups(texts, groups ?? []).map(({ group: { key, channelCount }, name }) => ({
        key,
        label: name,
        channelCount,
        isOwn: false,
      })),
    ];
  }, [texts, groups, favoriteCount]);
  // The entries can't tell whether the index has been read, as favourites alone may already give
  // one. That is why isWhole looks at the groups themselves.
  return { groups: entries, isWhole: groups !== undefined };
}
