/*
 * Shows the channels of one group or search as a long list of tiles, or a loader or an empty state
 * when there are none. The list joins each channel with its display name, programmes and favourite
 * state, and hands a pick to its parent. On a television it also steers focus: one focus node
 * marks the tile to begin at, the element focused last is remembered for a return, and the right
 * key is held back.
 */
import noChannel from '@material-symbols/svg-400/rounded/tv_off.svg';
import { type FocusEvent, type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { LongList } from '../../../orvy_design/layout/long_list.tsx';
import { LateLoader } from '../../../orvy_design/progress/late_loader.tsx';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useAfterNextFrame } from '../../../platform/frames/use_after_next_frame.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { ElementFocusNode } from '../../../tv_focus/elements/element_focus_node.ts';
import { remoteKeyOf } from '../../../tv_focus/keys/remote_key.ts';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { favoriteChannelIdsProvider } from '../../channels/favorite_live_channels.ts';
import { showChannelDetails } from '../../views/show_channel_details.ts';
import { useNowNext } from '../use_now_next.ts';
import { enterAt } from './enter_at.ts';
import { firstToChoose } from './first_to_choose.ts';
import { LivePickerChannelTile } from './live_picker_channel_tile.tsx';
import styles from './panel_channels.module.css';

/**
 * The list learns its row heights from these numbers, so a tile that gains or loses a line of text
 * needs a new one here. The television's is smaller, as its tile has no line for the next
 * programme.
 */
const TILE_HEIGHT = 92;
const TV_TILE_HEIGHT = 76;
/** Seen above the current channel when the list opens. */
const ROWS_ABOVE = 2;

interface PanelChannelsProps {
  readonly channels: readonly LiveChannel[];
  /**
   * By channel id. A channel that is missing here is shown under its own name.
   */
  readonly displayNames: ReadonlyMap<string, string>;
  readonly isLoading: boolean;
  readonly currentChannelId: string | undefined;
  /** What a search found begins at its first channel, a group at the current one. */
  readonly isSearch: boolean;
  readonly onPick: (channel: LiveChannel) => void;
}

/**
 * Channels win over loading: a list that is already there stays while isLoading is true. Only an
 * empty list gives way to the loader, and the message that nothing was found waits until loading
 * is over.
 */
export function PanelChannels({ isLoading, ...list }: PanelChannelsProps) {
  const { channels: texts } = useTexts();
  if (list.channels.length > 0) return <ChannelTiles {...list} />;
  if (isLoading) return <LateLoader size="lg" />;
  return (
    <OrvyStatePanel
      tone="neutral"
      density="compact"
      icon={noChannel}
      title={texts.none}
      message={texts.noneFound}
    />
  );
}

/**
 * A component of its own, so that its hooks, such as the programme lookup and the first focus, run
 * only when there is at least one channel. Hooks can't be skipped by an early return within one
 * component.
 */
function ChannelTiles(props: Omit<PanelChannelsProps, 'isLoading'>) {
  const { channels, displayNames, currentChannelId, isSearch, onPick } = props;
  const texts = useTexts();
  const router = useRouter();
  const isTv = useIsTvLayout();
  const favoriteIds = useProvider(favoriteChannelIdsProvider);
  const nowNext = useNowNext(channels);
  // An index into channels. It decides both where the list opens and which tile gets the focus
  // node, so the two belong together.
  const first = firstToChoose(channels, ({ id }) => id === currentChannelId);
  const focusedFirst = useFirstFocus();
  const focusedLast = useRef<HTMLElement>(undefined);
  const enter = (event: FocusEvent): void => {
    // Read before the next line overwrites it; in the other order this would be the element that
    // has just received focus, and the place to return to would be lost.
    const last = focusedLast.current;
    focusedLast.current = event.target instanceof HTMLElement ? event.target : undefined;
    // The remembered element may have left the document since, for instance when its row was
    // removed. The first tile's element then takes its place.
    enterAt(event, last?.isConnected ? last : focusedFirst.element);
  };
  // Outside a search, a first index of 10 opens the list at row 8, with two rows above it. An
  // index of 1 would give -1, which is raised to 0.
  return (
    <div
      className={styles.list}
      onFocus={isTv ? enter : undefined}
      onKeyDown={isTv ? stayAtRight : undefined}
    >
      <LongList
        items={channels}
        keyOf={idOf}
        heightOf={isTv ? tvHeight : height}
        firstIndex={isSearch ? 0 : Math.max(first - ROWS_ABOVE, 0)}
      >
        {(channel) => (
          <LivePickerChannelTile
            channel={channel}
            displayName={displayNames.get(channel.id) ?? channel.name}
            nowNext={nowNext.get(channel.id)}
            isCurrent={channel.id === currentChannelId}
            isFavorite={favoriteIds.has(channel.id)}
            focusNode={channel === channels[first] ? focusedFirst : undefined}
            onPressed={() => onPick(channel)}
            onLongPress={() =>
              showChannelDetails(router, texts, {
                channel,
                nowNext: nowNext.get(channel.id),
                // Watching from the details counts as the same pick as a press on the tile.
                onWatch: () => onPick(channel),
              })
            }
          />
        )}
      </LongList>
    </div>
  );
}

/** Nothing lies there, and a remote would be led back to the first group. */
function stayAtRight(event: KeyboardEvent): void {
  // Other keys go on bubbling to the handlers further out.
  if (remoteKeyOf(event.nativeEvent) === 'right') event.stopPropagation();
}

/** Where a remote begins, unless it is somewhere in the panel already. */
function useFirstFocus(): ElementFocusNode {
  const later = useAfterNextFrame();
  // The initializer runs once, so the tile keeps the same node through later renders.
  const [node] = useState(() => new ElementFocusNode());
  useEffect(() => {
    later(() => {
      const panel = node.element?.closest('[role=dialog]');
      // Focus that is already inside the dialog stays where it is. Without an element or a dialog
      // around it, panel is empty, the condition holds and the node is asked to take focus.
      if (!panel?.contains(document.activeElement)) node.focus();
    });
  }, [later, node]);
  return node;
}

/**
 * These three stand outside the component, so the list gets the same functions at each render.
 */
const idOf = ({ id }: LiveChannel): string => id;
const height = (): number => TILE_HEIGHT;
const tvHeight = (): number => TV_TILE_HEIGHT;
