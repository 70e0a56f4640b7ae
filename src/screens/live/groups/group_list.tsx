/*
 * Lists a source's groups with a switch for each, under a head with the count and the buttons for
 * all at once. They share one GroupChoices object: head, list and rows each watch their own part
 * of it, and changes go back through its methods. Without a search the rows can be moved; with
 * one, only the matches are drawn, without movers. Hiding all asks first, showing all doesn't.
 */
import hideIcon from '@material-symbols/svg-400/rounded/visibility_off.svg';
import { memo, useSyncExternalStore } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { shownGroups } from '../../../live/catalog/channel_labels.ts';
import { plainText } from '../../../live/catalog/plain_channel_name.ts';
import { TextButton } from '../../../orvy_design/controls/button.tsx';
import { askToConfirm } from '../../../orvy_design/dialogs/show_dialog.tsx';
import { MovableList } from '../../../orvy_design/rows/movable_list.tsx';
import { RowWithControls } from '../../../orvy_design/rows/row_with_controls.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { ToggleRow } from '../../../orvy_design/rows/toggle_row.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import type { LiveGroup } from '../../../sources/offer/live_channel.ts';
import type { GroupChoices } from './group_choices.ts';
import styles from './group_list.module.css';
import type { LiveGroupsSourceEntry } from './live_groups_source_entry.ts';
import { useGroupChoices, useIsGroupVisible } from './use_group_choices.ts';

interface GroupListProps {
  readonly entry: LiveGroupsSourceEntry;
  readonly searchText: string;
}

/** A source's groups for a finger or a mouse. */
export function GroupList({ entry, searchText }: GroupListProps) {
  const { liveGroups: texts } = useTexts();
  const choices = useGroupChoices(entry);
  // The snapshot is a number, so a new order, which leaves the count as it was, doesn't redraw the
  // head.
  const visibleCount = useSyncExternalStore(choices.subscribe, () => choices.visibleCount);
  const confirmHideAll = useConfirmHideAll(entry.groups.length);
  const hideAll = async (): Promise<void> => {
    // A refusal ends here with nothing changed. A yes hides every group of the source, also those
    // that the search leaves out.
    if (await confirmHideAll()) await choices.setAllVisible(false);
  };
  return (
    <>
      <div className={styles.head}>
        <p className={styles.count}>{texts.shown(visibleCount, entry.groups.length)}</p>
        <TextButton onPressed={() => void choices.setAllVisible(true)}>{texts.showAll}</TextButton>
        <TextButton onPressed={() => void hideAll()}>{texts.hideAll}</TextButton>
      </div>
      <div className={styles.list}>
        <SectionCard>
          <GroupRows choices={choices} query={plainText(searchText)} />
        </SectionCard>
      </div>
    </>
  );
}

interface GroupRowsProps {
  readonly choices: GroupChoices;
  readonly query: string;
}

/** While people search, the order stays as it is. Drawn anew only for another one: there may be hundreds. */
const GroupRows = memo(function GroupRows({ choices, query }: GroupRowsProps) {
  const texts = useTexts();
  // Watches the order alone. A switch changes the visibility but keeps this array, so the list
  // isn't redrawn; each GroupRow asks for its own visibility.
  const groups = useSyncExternalStore(choices.subscribe, () => choices.groups);
  const rows = shownGroups(texts, groups).map((row) => ({ key: row.group.key, ...row }));
  // Both sides go through plainText, so they meet in the same spelling. An empty query is part of
  // every name and finds all rows.
  const found = rows.filter(({ name }) => plainText(name).includes(query));
  // With an empty query, nothing found means that there are no groups at all; otherwise the search
  // has no match.
  if (found.length === 0) {
    const { settings, search } = texts;
    return <p className={styles.none}>{query ? search.noResults : settings.noChannels}</p>;
  }
  // Moving needs the whole list: reorder() takes what it gets as the complete order, and the
  // matches alone would drop the rest.
  if (query === '') {
    return (
      <MovableList
        items={rows}
        onMoved={(moved) => void choices.reorder(moved.map(({ group }) => group))}
      >
        {(row, mover) => (
          <RowWithControls hasDivider={row !== rows.at(-1)} controls={mover}>
            <GroupRow name={row.name} group={row.group} choices={choices} />
          </RowWithControls>
        )}
      </MovableList>
    );
  }
  return found.map((row) => (
    <GroupRow
      key={row.key}
      name={row.name}
      group={row.group}
      choices={choices}
      hasDivider={row !== found.at(-1)}
    />
  ));
});

interface GroupRowProps {
  readonly name: string;
  readonly group: LiveGroup;
  readonly choices: GroupChoices;
  /**
   * Left out in the movable list, where RowWithControls is told about the divider instead.
   */
  readonly hasDivider?: boolean;
}

function GroupRow({ name, group, choices, hasDivider }: GroupRowProps) {
  const { channels } = useTexts();
  return (
    <ToggleRow
      title={name}
      subtitle={channels.count(group.channelCount)}
      value={useIsGroupVisible(choices, group)}
      hasDivider={hasDivider}
      onChanged={(visible) => void choices.setVisible(group, visible)}
    />
  );
}

/**
 * Texts and router are taken while drawing, as hooks can't be called from a press; the returned
 * function uses them later.
 */
function useConfirmHideAll(groupCount: number): () => Promise<boolean> {
  const { liveGroups: texts } = useTexts();
  const router = useRouter();
  return () =>
    askToConfirm(router, {
      title: texts.hideEvery,
      message: texts.hideEveryHint(groupCount),
      confirmLabel: texts.hideAll,
      confirmIcon: hideIcon,
      tone: 'destructive',
    });
}
