/*
 * Shows the channels of a group or of a search as a long list, under a header with the chips and
 * the search field. usePickerList decides which channels those are; their programmes, display
 * names and favourites are looked up beside it and handed to each row. A press reports the channel
 * together with the list's channelIds, and the caller decides what to do with it. An empty list
 * shows a loader while it is loading and a notice once it is not.
 */
import noChannel from '@material-symbols/svg-400/rounded/tv_off.svg';
import { useCallback, useMemo, useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { LongList } from '../../../orvy_design/layout/long_list.tsx';
import { useSheetTitleId } from '../../../orvy_design/panels/draggable_sheet.tsx';
import { LateLoader } from '../../../orvy_design/progress/late_loader.tsx';
import { useMobileShell } from '../../../orvy_design/shells/mobile_shell_scope.ts';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { displayNamesById } from '../../catalog/display_names.ts';
import { currentLiveChannelProvider } from '../../channels/current_live_channel.ts';
import { favoriteChannelIdsProvider } from '../../channels/favorite_live_channels.ts';
import { presentLiveChannelProvider } from '../../channels/present_live_channel.ts';
import type { LiveChannelSelection } from '../live_channel_selection.ts';
import { useNowNext } from '../use_now_next.ts';
import styles from './live_channel_picker.module.css';
import { LivePickerChannelRow, pickerRowHeight } from './live_picker_channel_row.tsx';
import {
  type LivePickerNowPlaying,
  LivePickerNowPlayingHeader,
} from './live_picker_now_playing_header.tsx';
import { PickerHeader } from './picker_header.tsx';
import { usePickerList } from './use_picker_list.ts';

/** Seen above the current channel when the list opens. */
const ROWS_ABOVE = 2;

interface LiveChannelPickerProps {
  readonly onSelect: (selection: LiveChannelSelection) => void;
  /**
   * Gives a higher header, unless the rows are compact, and room at the list's end for the shell's
   * bar.
   */
  readonly isInModal?: boolean;
  /** Lower rows, for a phone that lies on its side. */
  readonly isCompact?: boolean;
  /** Says above the list what plays. */
  readonly nowPlaying?: LivePickerNowPlaying;
}

/** The channels for a finger: chips for the groups, a search, and rows with their programmes. */
export function LiveChannelPicker(props: LiveChannelPickerProps) {
  const { onSelect, isInModal = false, isCompact = false, nowPlaying } = props;
  const texts = useTexts();
  // Hides the card of what plays while somebody types, which leaves its room to the results.
  const [isSearchFocused, setIsSearchFocused] = useState(false);
  // The shell's bar lies over a panel as well, once the phone is upright.
  const coveredFoot = useMobileShell()?.bottomInset ?? 0;
  const list = usePickerList();
  const { channels, groupKey, query, channelIds } = list;
  // The channel that was chosen, used as long as the present one is unknown or still loading.
  const picked = useProvider(currentLiveChannelProvider)?.channel;
  const present = useProvider(presentLiveChannelProvider);
  // While that is looked for, its value is of the channel before.
  const currentId = ((present.isLoading ? undefined : present.value) ?? picked)?.id;
  const favoriteIds = useProvider(favoriteChannelIdsProvider);
  const nowNext = useNowNext(channels);
  const names = useMemo(() => displayNamesById(channels), [channels]);
  // Has to agree with the height that the row really takes, so both follow from the same
  // programmes and the same isCompact. The callback changes only with these two.
  const heightOf = useCallback(
    ({ id }: LiveChannel) => pickerRowHeight(nowNext.get(id), isCompact),
    [nowNext, isCompact],
  );
  // Serves as the React key and as part of the memory key: another group or text mounts a new list
  // with its own saved position. Searching for "news" gives "search:news", and the prefix keeps
  // that apart from a group whose key is "news".
  const listKey = query ? `search:${query}` : (groupKey ?? '');
  // Is -1 when the current channel isn't in this list. The first index is then max(-1 - 2, 0) = 0,
  // while index 40 opens at 38 and index 1 at 0. A search ignores it and begins at 0.
  const currentIndex = channels.findIndex(({ id }) => id === currentId);
  return (
    <div
      id={useSheetTitleId()}
      role="group"
      aria-label={texts.channels.channels}
      className={styles.picker}
    >
      {nowPlaying && !isSearchFocused && (
        <LivePickerNowPlayingHeader
          {...nowPlaying}
          displayName={currentId === undefined ? undefined : names.get(currentId)}
        />
      )}
      <PickerHeader
        list={list}
        height={isCompact ? 56 : isInModal ? 68 : 60}
        onSearchFocus={setIsSearchFocused}
      />
      <div className={styles.list}>
        {channels.length > 0 && (
          <LongList
            key={listKey}
            items={channels}
            keyOf={idOf}
            heightOf={heightOf}
            firstIndex={query ? 0 : Math.max(currentIndex - ROWS_ABOVE, 0)}
            memoryKey={`live-mobile:${listKey}`}
            endPadding={
              isInModal
                ? `${16 + coveredFoot}px`
                : 'calc(16px + var(--safe-bottom, var(--safe-area-bottom)))'
            }
          >
            {(channel) => (
              <LivePickerChannelRow
                channel={channel}
                displayName={names.get(channel.id) ?? channel.name}
                nowNext={nowNext.get(channel.id)}
                isCurrent={channel.id === currentId}
                isFavorite={favoriteIds.has(channel.id)}
                isCompact={isCompact}
                onPressed={() => onSelect({ channel, channelIds })}
              />
            )}
          </LongList>
        )}
        {channels.length === 0 && list.isLoading && <LateLoader size="lg" />}
        {channels.length === 0 && !list.isLoading && (
          <OrvyStatePanel
            tone="neutral"
            density="sliver"
            icon={noChannel}
            title={texts.channels.none}
            message={texts.channels.noneFound}
          />
        )}
      </div>
    </div>
  );
}

/**
 * Kept outside the component, so the list gets the same function on each render.
 */
const idOf = ({ id }: LiveChannel): string => id;
