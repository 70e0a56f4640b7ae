/*
 * Draws the bar above the channels, which holds either the group chips or a search field. Both
 * write to `livePickerSelectionProvider`: a chip through `chooseGroup`, which also empties the
 * search text, and the field through `search` once its text has settled. The chips do not mark
 * themselves on a tap; the mark follows the `groupKey` that the parent hands down in `list`. The
 * field shows while it was opened here or while the stored text is not blank, so both must be
 * undone before the chips return. Focus goes up through `onSearchFocus`, and its loss is told
 * late.
 */
import closeIcon from '@material-symbols/svg-400/rounded/close.svg';
import historyIcon from '@material-symbols/svg-400/rounded/history.svg';
import searchIcon from '@material-symbols/svg-400/rounded/search.svg';
import star from '@material-symbols/svg-400/rounded/star-fill.svg';
import { useEffect, useRef, useState } from 'react';
import { timerProvider } from '../../../core/environment/timer.ts';
import { useSettledText } from '../../../core/environment/use_settled_text.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ChipButton } from '../../../orvy_design/controls/chip_button.tsx';
import { IconButton } from '../../../orvy_design/controls/icon_button.tsx';
import { InputField } from '../../../orvy_design/controls/input_field.tsx';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { shownGroups } from '../../catalog/channel_labels.ts';
import { liveCatalogIndexProvider } from '../../groups/live_catalog_index_provider.ts';
import { MY_CHANNELS_GROUP, RECENT_CHANNELS_GROUP } from '../../groups/own_groups.ts';
import { livePickerSelectionProvider } from './live_picker_selection.ts';
import styles from './picker_header.module.css';

const TYPING_PAUSE_MS = 180;
/** What moves as the field loses the focus must not move under the finger that took it. */
const TAP_MS = 300;

interface ShownGroups {
  readonly hasRecents: boolean;
  readonly hasFavorites: boolean;
  readonly groupKey: string | undefined;
}

interface PickerHeaderProps {
  readonly list: ShownGroups;
  readonly height: number;
  readonly onSearchFocus: (hasFocus: boolean) => void;
}

/** The groups as chips; the search takes their place. */
export function PickerHeader({ list, height, onSearchFocus }: PickerHeaderProps) {
  const { channels: texts } = useTexts();
  // Text of spaces alone counts as no search, so it does not hold the field open by itself.
  const isSearching = useProvider(
    livePickerSelectionProvider,
    ({ searchText }) => searchText.trim() !== '',
  );
  // Only the first value is taken from the stored search: a header that mounts while a search is
  // active opens with its field.
  const [isSearchOpen, setIsSearchOpen] = useState(isSearching);
  return (
    <div className={styles.header} style={{ height }}>
      {isSearchOpen || isSearching ? (
        <Search
          hasAutofocus={!isSearching}
          onFocusChange={onSearchFocus}
          onClose={() => {
            // `clear` has emptied the stored text before this runs, so both conditions for the
            // field are false now. It has also cancelled the delayed report of the blur, so the
            // parent must be told of the lost focus here.
            setIsSearchOpen(false);
            onSearchFocus(false);
          }}
        />
      ) : (
        <>
          <GroupChips list={list} />
          <IconButton
            icon={searchIcon}
            label={texts.searchHint}
            className={styles.searchButton}
            data-testid="live:mobile-search-open"
            onPressed={() => setIsSearchOpen(true)}
          />
        </>
      )}
    </div>
  );
}

interface SearchProps {
  readonly hasAutofocus: boolean;
  readonly onFocusChange: (hasFocus: boolean) => void;
  readonly onClose: () => void;
}

function Search({ hasAutofocus, onFocusChange, onClose }: SearchProps) {
  const { channels: texts } = useTexts();
  const providers = useProviders();
  const selection = providers.read(livePickerSelectionProvider.notifier);
  // Read once, not watched: the field owns its text while it is mounted, and a stored search is
  // back in it after a remount.
  const [text, setText] = useState(() => providers.read(livePickerSelectionProvider).searchText);
  const settledText = useSettledText(text, TYPING_PAUSE_MS);
  // Blank text is stored as an empty string, other text as it was typed: "  " becomes "", while
  // "one " keeps its space.
  useEffect(() => selection.search(settledText.trim() && settledText), [selection, settledText]);
  const startTimer = useProvider(timerProvider);
  // Cancels the pending report of a lost focus, and does nothing before the first blur. It sits in
  // a ref because a change of it needs no new render.
  const stopLeaving = useRef(() => {});
  const clear = (): void => {
    // Pressing the button may have blurred the field and started the timer, which would otherwise
    // still fire after the field is closed.
    stopLeaving.current();
    selection.search('');
    onClose();
  };
  return (
    <div className={styles.search} data-testid="live:mobile-search-expanded">
      <InputField
        data-testid="live:mobile-search"
        leadingIcon={searchIcon}
        hint={texts.searchHint}
        aria-label={texts.searchHint}
        enterKeyHint="search"
        autoFocus={hasAutofocus}
        value={text}
        onChange={({ target }) => setText(target.value)}
        onFocus={() => {
          stopLeaving.current();
          onFocusChange(true);
        }}
        onBlur={() => {
          // The loss is reported 300 ms later, and a focus that returns within that time cancels
          // the report, so the parent sees no change in between.
          stopLeaving.current = startTimer(TAP_MS, () => onFocusChange(false));
        }}
        trailing={
          <IconButton
            icon={closeIcon}
            iconSize={20}
            label={texts.clearSearch}
            data-testid="live:mobile-search-clear"
            onPressed={clear}
          />
        }
      />
    </div>
  );
}

function GroupChips({ list: { hasRecents, hasFavorites, groupKey } }: { list: ShownGroups }) {
  const texts = useTexts();
  const providers = useProviders();
  // Without an index there are no source groups yet, but the chips for recents and favorites can
  // show already.
  const groups = useProvider(liveCatalogIndexProvider).value?.groups ?? [];
  const chips = [
    ...(hasRecents
      ? [{ key: RECENT_CHANNELS_GROUP, label: texts.channels.recent, icon: historyIcon }]
      : []),
    ...(hasFavorites
      ? [{ key: MY_CHANNELS_GROUP, label: texts.channels.myChannels, icon: star }]
      : []),
    ...shownGroups(texts, groups).map(({ group, name }) => ({
      key: group.key,
      label: name,
      icon: undefined,
    })),
  ];
  const bar = useRef<HTMLDivElement>(null);
  const chipCount = chips.length;
  // The effect depends on whether there is a key, not on which one. It runs again when the group
  // becomes known or the number of chips changes, as either can bring the selected chip into
  // being.
  const isDecided = groupKey !== undefined;
  useEffect(() => {
    // Not when people choose one: it is in sight already.
    const selected =
      chipCount > 0 && isDecided && bar.current?.querySelector('[aria-checked=true]');
    if (!selected) return;
    // A long name is read from its beginning.
    const isWhole = selected.clientWidth < bar.current!.clientWidth;
    // In a bar 360 wide, a chip of 120 is centred, while one of 400 is aligned at its start.
    // `nearest` keeps the page from scrolling up or down when the chip is already in view.
    selected.scrollIntoView({ inline: isWhole ? 'center' : 'start', block: 'nearest' });
  }, [chipCount, isDecided]);
  return (
    <div ref={bar} className={styles.chips} role="radiogroup" data-testid="live:mobile-categories">
      {chips.map(({ key, label, icon }) => (
        <div key={key} className={styles.chip}>
          <ChipButton
            isCompact
            label={label}
            icon={icon}
            isSelected={key === groupKey}
            focusId={`live:mobile-chip:${key}`}
            onSelected={() => providers.read(livePickerSelectionProvider.notifier).chooseGroup(key)}
          />
        </div>
      ))}
    </div>
  );
}
