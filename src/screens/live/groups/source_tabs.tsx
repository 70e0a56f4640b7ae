/*
 * Lets people pick a source by chip and search its groups. The search text and the chosen id live
 * here, above the lists, and each GroupList gets the same text. Every list stays mounted and the
 * unchosen ones are merely hidden, so switching sources loses no state inside them.
 */
import searchIcon from '@material-symbols/svg-400/rounded/search.svg';
import { useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ChipButton } from '../../../orvy_design/controls/chip_button.tsx';
import { InputField } from '../../../orvy_design/controls/input_field.tsx';
import { GroupList } from './group_list.tsx';
import { firstWithGroups, type LiveGroupsSourceEntry } from './live_groups_source_entry.ts';
import styles from './source_tabs.module.css';

/** One source at a time; what is searched for stays from one to the next. */
export function SourceTabs({ entries }: { entries: readonly LiveGroupsSourceEntry[] }) {
  const { liveGroups: texts } = useTexts();
  const [searchText, setSearchText] = useState('');
  const [chosenId, choose] = useState<string>();
  // Derived on each render instead of stored: before the first choice, or when the chosen source
  // is no longer among the entries, the first one with groups takes over. The result is an element
  // of entries, which the comparisons by identity below rely on.
  const chosen = entries.find(({ sourceId }) => sourceId === chosenId) ?? firstWithGroups(entries);
  return (
    <div className={styles.tabs}>
      <InputField
        leadingIcon={searchIcon}
        hint={texts.search}
        aria-label={texts.search}
        value={searchText}
        onChange={({ target }) => setSearchText(target.value)}
      />
      {entries.length > 1 && (
        <div className={styles.sources} role="radiogroup">
          {entries.map((entry) => (
            <div key={entry.sourceId}>
              <ChipButton
                isCompact
                label={entry.label}
                isSelected={entry === chosen}
                onSelected={() => choose(entry.sourceId)}
              />
            </div>
          ))}
        </div>
      )}
      {entries.map((entry) => (
        // Each keeps what was chosen in it.
        <div key={entry.sourceId} hidden={entry !== chosen} className={styles.source}>
          <GroupList entry={entry} searchText={searchText} />
        </div>
      ))}
    </div>
  );
}
