import { useTexts } from '../../../core/texts/use_texts.ts';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import styles from './live_groups_manager.module.css';
import type { LiveGroupsSourceEntry } from './live_groups_source_entry.ts';
import { SourceTabs } from './source_tabs.tsx';
import { TvGroupSections } from './tv_group_sections.tsx';

interface LiveGroupsManagerProps {
  /** At least one. */
  readonly entries: readonly LiveGroupsSourceEntry[];
  /** Part of a page that says what it is, and not over another one. */
  readonly isEmbedded?: boolean;
}

/** Hides, shows and orders the groups of all live sources. */
export function LiveGroupsManager({ entries, isEmbedded = false }: LiveGroupsManagerProps) {
  const { liveGroups: texts } = useTexts();
  const isTv = useIsTvLayout();
  return (
    <section className={styles.manager} data-panel={isTv || !isEmbedded} data-embedded={isEmbedded}>
      {!isEmbedded && (
        <header className={styles.header}>
          <h2 className={styles.title}>{texts.manager}</h2>
          <p className={styles.hint}>{texts.managerHint}</p>
        </header>
      )}
      {isTv ? (
        <TvGroupSections entries={entries} isEmbedded={isEmbedded} />
      ) : (
        <SourceTabs entries={entries} />
      )}
    </section>
  );
}
