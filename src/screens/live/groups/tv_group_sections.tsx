/*
 * Lays out every source as a section with two buttons for the whole source and one switch per
 * group, all reachable by remote. Each section holds its own GroupChoices, made from its entry;
 * buttons and rows write to it, and rows read their state back through a subscription. The focus
 * region and the single starting point are decided at the top and handed down.
 */
import showIcon from '@material-symbols/svg-400/rounded/visibility.svg';
import hideIcon from '@material-symbols/svg-400/rounded/visibility_off.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { shownGroups } from '../../../live/catalog/channel_labels.ts';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import type { LiveGroup } from '../../../sources/offer/live_channel.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import type { GroupChoices } from './group_choices.ts';
import { firstWithGroups, type LiveGroupsSourceEntry } from './live_groups_source_entry.ts';
import styles from './tv_group_sections.module.css';
import { useGroupChoices, useIsGroupVisible } from './use_group_choices.ts';

interface TvGroupSectionsProps {
  readonly entries: readonly LiveGroupsSourceEntry[];
  readonly isEmbedded: boolean;
}

/** All sources below each other, for a remote. Their order is made elsewhere. */
export function TvGroupSections({ entries, isEmbedded }: TvGroupSectionsProps) {
  const region = isEmbedded ? 'tv-page' : 'tv-overlay';
  // Compared by identity below, so a single section is the entry. It is the first with groups,
  // which spares the remote a start in a source that has only its two buttons.
  const first = firstWithGroups(entries);
  return (
    <div className={styles.sections}>
      {entries.map((entry) => (
        <SourceSection
          key={entry.sourceId}
          entry={entry}
          region={region}
          hasTitle={entries.length > 1}
          isEntry={entry === first}
        />
      ))}
    </div>
  );
}

interface SourceSectionProps {
  readonly entry: LiveGroupsSourceEntry;
  readonly region: string;
  readonly hasTitle: boolean;
  /** Whether a remote begins here. */
  readonly isEntry: boolean;
}

function SourceSection({ entry, region, hasTitle, isEntry }: SourceSectionProps) {
  const texts = useTexts();
  // One object per source, held as long as the section is mounted; the key by sourceId above keeps
  // it from passing to another source when entries change places.
  const choices = useGroupChoices(entry);
  return (
    <section className={styles.section}>
      {hasTitle && <h3 className={styles.title}>{entry.label}</h3>}
      <div className={styles.actions}>
        <LiveGroupsActionButton
          region={region}
          label={texts.liveGroups.showAll}
          isEntry={isEntry}
          onPressed={() => void choices.setAllVisible(true)}
        />
        <LiveGroupsActionButton
          region={region}
          label={texts.liveGroups.hideAll}
          onPressed={() => void choices.setAllVisible(false)}
        />
      </div>
      {shownGroups(texts, entry.groups).map(({ group, name }) => (
        <TvGroupRow key={group.key} {...{ region, group, name, choices }} />
      ))}
    </section>
  );
}

interface LiveGroupsActionButtonProps {
  readonly region: string;
  readonly label: string;
  readonly isEntry?: boolean;
  readonly onPressed: () => void;
}

/**
 * Draws one of the two buttons for a whole source. In the entry section only "show all" gets
 * isEntry, so "hide all" never competes for the first focus.
 */
function LiveGroupsActionButton(props: LiveGroupsActionButtonProps) {
  // Left out means false: the button then asks for no autofocus, is no entry point and passes no
  // priority of its own.
  const { region, label, isEntry = false, onPressed } = props;
  return (
    <TvFocusable
      region={region}
      label={`live-groups:action:${label}`}
      autofocus={isEntry}
      isEntryPoint={isEntry}
      priority={isEntry ? 100 : undefined}
      borderRadius={12}
      onSelect={onPressed}
    >
      <span className={styles.action}>{label}</span>
    </TvFocusable>
  );
}

interface TvGroupRowProps {
  readonly region: string;
  readonly group: LiveGroup;
  readonly name: string;
  readonly choices: GroupChoices;
}

/**
 * One switch for one group. The name comes from shownGroups, while the focus label is built from
 * group.name, so the text on screen can differ from the label.
 */
function TvGroupRow({ region, group, name, choices }: TvGroupRowProps) {
  const texts = useTexts();
  // Each row subscribes for itself, so a change to one group needn't redraw the section with its
  // other rows. Selecting writes the opposite of the value drawn here, and the new state arrives
  // through this subscription.
  const isVisible = useIsGroupVisible(choices, group);
  return (
    <TvFocusable
      region={region}
      label={`live-groups:${group.name}`}
      role="switch"
      isChecked={isVisible}
      borderRadius={radii.card}
      onSelect={() => void choices.setVisible(group, !isVisible)}
    >
      <span className={styles.row}>
        <span className={styles.texts}>
          <span className={styles.name}>{name}</span>
          <span className={styles.count}>{texts.channels.count(group.channelCount)}</span>
        </span>
        <span className={styles.state} data-visible={isVisible}>
          <Icon image={isVisible ? showIcon : hideIcon} size={22} />
        </span>
      </span>
    </TvFocusable>
  );
}
