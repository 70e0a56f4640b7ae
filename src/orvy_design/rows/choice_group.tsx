import check from '@material-symbols/svg-400/rounded/check-fill.svg';
import { Icon } from '../icons/icon.tsx';
import { colors } from '../theme/colors.ts';
import { RowAccentTheme } from './row_accent_theme.tsx';
import styles from './rows.module.css';
import { SettingsRow } from './settings_row.tsx';

interface ChoiceOption<T> {
  readonly value: T;
  readonly label: string;
  readonly description?: string;
  /** Yes by default. */
  readonly isEnabled?: boolean;
}

/** Exactly one of several options. */
export function ChoiceGroup<T>(props: {
  options: readonly ChoiceOption<T>[];
  selected: T;
  onChanged: (value: T) => void;
  /** For a question that ends with an answer: people stay with the selected one. */
  onKept?: () => void;
  /** Whether the selected one has the focus when they are shown. */
  autofocus?: boolean;
}) {
  const { options, selected, onChanged, onKept, autofocus = false } = props;
  const rows = options.map(({ value, label, description, isEnabled = true }, index) => {
    const isSelected = value === selected;
    return (
      <RowAccentTheme key={String(value)} accent={isEnabled ? undefined : colors.faintWhite}>
        <SettingsRow
          role="radio"
          autofocus={autofocus && isSelected}
          isChecked={isSelected}
          title={label}
          subtitle={description}
          hasDivider={index < options.length - 1}
          trailing={
            <span className={styles.check} data-selected={isSelected}>
              <Icon image={check} size={20} />
            </span>
          }
          // Not disabled when it is chosen, or it would lose the focus of the keyboard.
          onTap={isEnabled ? () => (isSelected ? onKept?.() : onChanged(value)) : undefined}
        />
      </RowAccentTheme>
    );
  });
  return <div role="radiogroup">{rows}</div>;
}
