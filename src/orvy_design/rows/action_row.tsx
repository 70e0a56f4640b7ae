/*
 * Dresses a SettingsRow as an action, with an icon in front, a spinner at its end while it is busy
 * and an accent when it is destructive. One answer, `isEnabled`, decides both the colour of the
 * icon and whether the row gets its handler.
 */
import { Icon } from '../icons/icon.tsx';
import { ProgressCircle } from '../progress/progress_circle.tsx';
import { colors } from '../theme/colors.ts';
import { RowAccentTheme } from './row_accent_theme.tsx';
import { SettingsRow, type SettingsRowProps } from './settings_row.tsx';

/**
 * `leading` and `trailing` can't be passed, as the row fills them itself.
 */
interface ActionRowProps extends Omit<
  SettingsRowProps,
  'title' | 'leading' | 'trailing' | 'hasChevron' | 'role' | 'isChecked'
> {
  readonly title: string;
  readonly icon: string;
  /** Already at work: it can't be started again. */
  readonly isBusy?: boolean;
  readonly isDestructive?: boolean;
}

/** Something to do, as a row among settings. */
export function ActionRow(props: ActionRowProps) {
  const { icon, isBusy = false, isDestructive = false, onTap, ...row } = props;
  const isEnabled = onTap && !isBusy;
  // Only used while the row is enabled: a busy destructive row has a faint icon, though the accent
  // around it stays red.
  const iconColor = isDestructive ? colors.brandRedBright : colors.softWhite;
  return (
    <RowAccentTheme accent={isDestructive ? colors.brandRedBright : undefined}>
      <SettingsRow
        {...row}
        leading={
          <span style={{ display: 'flex', color: isEnabled ? iconColor : colors.faintWhite }}>
            <Icon image={icon} size={20} />
          </span>
        }
        trailing={isBusy && <ProgressCircle size={18} />}
        onTap={isEnabled ? onTap : undefined}
      />
    </RowAccentTheme>
  );
}
