/*
 * Lists the groups as a column of radio chips and reports the chosen one through `onSelect`; the
 * selection itself belongs to the parent and comes back as `selectedKey`. On a TV, focus that
 * enters the column is led by `enterAt` to the checked chip, and `steer` decides which key presses
 * may travel on to the surrounding focus handling. Elsewhere the chips are plain tap areas without
 * key steering.
 */
import star from '@material-symbols/svg-400/rounded/star-fill.svg';
import { type KeyboardEvent, useState } from 'react';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { LongList } from '../../../orvy_design/layout/long_list.tsx';
import { SmartTitleText } from '../../../orvy_design/text/smart_title_text.tsx';
import { WidestWord } from '../../../orvy_design/text/widest_word.tsx';
import { remoteKeyOf } from '../../../tv_focus/keys/remote_key.ts';
import { TapArea } from '../../../tv_focus/tap_area.tsx';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { enterAt } from './enter_at.ts';
import styles from './group_column.module.css';

/** Two lines and some room, in logical pixels. */
const CHIP_HEIGHT = 52;
const TV_CHIP_HEIGHT = 58;

export interface LivePickerGroupEntry {
  readonly key: string;
  readonly label: string;
  readonly channelCount: number;
  /** The viewer's channels, not a source's. */
  readonly isOwn: boolean;
}

interface GroupColumnProps {
  readonly groups: readonly LivePickerGroupEntry[];
  readonly selectedKey: string | undefined;
  /** Whether there are any beside it, for a remote to go to. */
  readonly hasChannels: boolean;
  readonly onSelect: (key: string) => void;
}

/** As wide as the longest word of its labels, within limits: none breaks. */
export function GroupColumn(props: GroupColumnProps) {
  const { groups, selectedKey, hasChannels, onSelect } = props;
  const isTv = useIsTvLayout();
  /** Right leads into the channels of the group it is pressed on, and of no other. */
  const steer = (event: KeyboardEvent, key: string): void => {
    // Read from the native event, as `remoteKeyOf` is not given React's wrapper.
    const pressed = remoteKeyOf(event.nativeEvent);
    // A selected group without channels is not open, so right does not leave it either.
    const isOpen = key === selectedKey && hasChannels;
    // Other keys pass, and so does right on the open group. With "News" open and the focus on
    // "Empty", the first right is held back and selects "Empty"; a later one passes only if
    // channels have appeared.
    if (pressed !== 'left' && (pressed !== 'right' || isOpen)) return;
    // Where nothing lies, a remote would be led back to the first group.
    event.stopPropagation();
    // A held key is still swallowed, but selects only on its first event. Left never selects.
    if (pressed === 'right' && !event.repeat) onSelect(key);
  };
  if (groups.length === 0) return null;
  return (
    <nav
      className={styles.column}
      onFocus={(event) =>
        isTv && enterAt(event, event.currentTarget.querySelector('[aria-checked=true]'))
      }
    >
      <WidestWord texts={groups.map(({ label }) => label)} className={styles.widestWord} />
      <div className={styles.list}>
        <LongList
          items={groups}
          keyOf={keyOf}
          heightOf={isTv ? tvHeight : height}
          firstIndex={Math.max(groups.findIndex(({ key }) => key === selectedKey) - 2, 0)}
        >
          {(group) => (
            <GroupChip
              group={group}
              isSelected={group.key === selectedKey}
              onSelect={() => onSelect(group.key)}
              onKeyDown={(event) => steer(event, group.key)}
            />
          )}
        </LongList>
      </div>
    </nav>
  );
}

/**
 * These three stand outside the component, so `LongList` gets the same functions on each render.
 */
const keyOf = ({ key }: LivePickerGroupEntry): string => key;
const height = (): number => CHIP_HEIGHT;
/**
 * `LongList` is told the heights instead of measuring here, so each chip must fit the constant of
 * its layout.
 */
const tvHeight = (): number => TV_CHIP_HEIGHT;

interface GroupChipProps {
  readonly group: LivePickerGroupEntry;
  readonly isSelected: boolean;
  readonly onSelect: () => void;
  /** Of a remote. */
  readonly onKeyDown: (event: KeyboardEvent) => void;
}

function GroupChip({ group, isSelected, onSelect, onKeyDown }: GroupChipProps) {
  const isTv = useIsTvLayout();
  // Set only through `TvFocusable`, so it stays false outside of the TV layout.
  const [isFocused, setIsFocused] = useState(false);
  const focusId = `player:live-channel-picker:group:${group.key}`;
  // A focused chip gets its label unshortened; the others leave the fitting to `SmartTitleText`,
  // with a tooltip only where there can be a mouse.
  const content = (
    <span className={styles.chip} data-selected={isSelected} data-focused={isFocused}>
      {group.isOwn && <Icon image={star} size={14} className={styles.star} />}
      {isFocused ? group.label : <SmartTitleText text={group.label} hasTooltip={!isTv} />}
    </span>
  );
  if (!isTv) {
    return (
      <div className={styles.slot}>
        <TapArea
          label={focusId}
          role="radio"
          isChecked={isSelected}
          borderRadius={12}
          onTap={onSelect}
        >
          {content}
        </TapArea>
      </div>
    );
  }
  // The key handler sits on the wrapper, so it sees the event as it bubbles up from the focusable
  // and can stop it before it leaves the chip.
  return (
    <div className={styles.slot} onKeyDown={onKeyDown}>
      <TvFocusable
        region="tv-overlay"
        label={focusId}
        role="radio"
        isChecked={isSelected}
        borderRadius={12}
        onSelect={onSelect}
        onFocusChange={setIsFocused}
      >
        {content}
      </TvFocusable>
    </div>
  );
}
