/*
 * Loads the addons of an account, lets people tick the new ones and hands the rows to the caller
 * for the import. One state value drives it all: unset while loading, then either rows or an
 * error. Ticking replaces rows in that same state, so the list, the count on the button and the
 * rows handed over agree.
 */
import extension from '@material-symbols/svg-400/rounded/extension-fill.svg';
import { useEffect, useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import {
  loadStremioImportRows,
  type StremioAddonImportRow,
} from '../../../indexing/editing/import_stremio_addons.ts';
import { FilledButton } from '../../../orvy_design/controls/button.tsx';
import { SelectionCircle } from '../../../orvy_design/controls/selection_circle.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { SettingsRow } from '../../../orvy_design/rows/settings_row.tsx';
import { ErrorStatePanel } from '../../../orvy_design/state_panel/error_state_panel.tsx';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useProviders } from '../../../platform/providers/react.tsx';
import { LoadingSection } from '../loading_section.tsx';
import styles from './stremio_import.module.css';

interface StremioAddonPickerProps {
  readonly authKey: string;
  /**
   * Gets all rows, the ones left out too; `isSelected` on each tells them apart.
   */
  readonly onChosen: (rows: readonly StremioAddonImportRow[]) => void;
  /** To be shown anew, which reads them again. */
  readonly onRetry: () => void;
}

type Loaded = { readonly rows: readonly StremioAddonImportRow[] } | { readonly error: unknown };

/** The addons of an account, the new ones already chosen. */
export function StremioAddonPicker({ authKey, onChosen, onRetry }: StremioAddonPickerProps) {
  const { stremioImport: words } = useTexts();
  const providers = useProviders();
  const [loaded, setLoaded] = useState<Loaded>();
  useEffect(() => {
    // Each run of the effect has its own flag. The cleanup lowers it when the key changes or the
    // picker goes away, so a late answer to an old request can't replace a newer state.
    let isWanted = true;
    const show = (next: Loaded) => {
      if (isWanted) setLoaded(next);
    };
    loadStremioImportRows(providers, authKey).then(
      (rows) => show({ rows }),
      (error: unknown) => show({ error }),
    );
    return () => {
      isWanted = false;
    };
  }, [providers, authKey]);

  if (!loaded) return <LoadingSection title={words.loadingAddons} />;
  // Asks for the property and not its value, so even a rejection with undefined ends in the error
  // panel.
  if ('error' in loaded) {
    return (
      <ErrorStatePanel
        density="section"
        title={words.addonsNotLoaded}
        icon={extension}
        error={loaded.error}
        retryKey="stremio-import:retry"
        onRetry={onRetry}
      />
    );
  }
  const { rows } = loaded;
  if (rows.length === 0) {
    return (
      <OrvyStatePanel density="section" tone="neutral" icon={extension} title={words.noAddons} />
    );
  }
  // Finds the row by identity, so it must come from the rows of this render. Of three rows with
  // the second toggled, only the second becomes a new object.
  const toggle = (toggled: StremioAddonImportRow) =>
    setLoaded({
      rows: rows.map((row) => (row === toggled ? { ...row, isSelected: !row.isSelected } : row)),
    });
  // At 0 the button below gets no handler, so an import starts with at least one row.
  const count = rows.filter(({ isSelected }) => isSelected).length;
  // The index in the key keeps two addons with the same address apart. It is stable because
  // toggling never reorders the rows.
  return (
    <>
      <SectionCard title={words.chooseAddons}>
        {rows.map((row, index) => (
          <AddonRow
            key={`${index} ${row.addon.transportUrl}`}
            row={row}
            hasDivider={index < rows.length - 1}
            onToggled={() => toggle(row)}
          />
        ))}
      </SectionCard>
      <FilledButton onPressed={count > 0 ? () => onChosen(rows) : undefined}>
        {words.importAddons(count)}
      </FilledButton>
    </>
  );
}

interface AddonRowProps {
  readonly row: StremioAddonImportRow;
  readonly hasDivider: boolean;
  readonly onToggled: () => void;
}

function AddonRow({ row, hasDivider, onToggled }: AddonRowProps) {
  const { addon, status, isSelected } = row;
  const { stremioImport } = useTexts();
  // Only a fresh addon acts as a checkbox and can be tapped. Any other row just shows its status.
  const isNew = status === 'fresh';
  return (
    <SettingsRow
      label={`stremio-import:${addon.id}`}
      role={isNew ? 'checkbox' : undefined}
      isChecked={isNew ? isSelected : undefined}
      leading={<SelectionCircle isSelected={isSelected} isEnabled={isNew} />}
      title={addon.name}
      trailing={<span className={styles.status}>{stremioImport[status]}</span>}
      hasDivider={hasDivider}
      onTap={isNew ? onToggled : undefined}
    />
  );
}
