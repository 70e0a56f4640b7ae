/*
 * Provides the frame and the rows for the short lists of the touch player. showPlayerSheet lays a
 * titled dialog at the lower edge and returns a promise; the caller fills it through build, whose
 * rows call close with a value of the caller's own type. PlayerSheetRow draws one entry and leaves
 * it to onTap what a tap means.
 */
import checkIcon from '@material-symbols/svg-400/rounded/check.svg';
import type { ReactNode } from 'react';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { bottomSheetKind } from '../../../orvy_design/panels/bottom_sheet.tsx';
import { PullableSheet } from '../../../orvy_design/panels/pullable_sheet.tsx';
import { colors } from '../../../orvy_design/theme/colors.ts';
import type { Layers } from '../../../platform/navigator/router.ts';
import { TapArea } from '../../../tv_focus/tap_area.tsx';
import styles from './player_sheet.module.css';

/** A short list over the player. Ends when it is closed, with what was chosen. */
export function showPlayerSheet<T>(
  layers: Layers,
  title: string,
  build: (close: (value?: T) => void) => ReactNode,
): Promise<T | undefined> {
  // PullableSheet and the rows share one close, so pulling the sheet away and choosing a row both
  // end the same layer. Closing without a value resolves to undefined.
  return layers.showLayer<T>(
    (close) => (
      <PullableSheet onClose={close}>
        <section role="dialog" aria-modal aria-label={title} className={styles.sheet}>
          <h2 className={styles.title}>{title}</h2>
          <div className={styles.rows}>{build(close)}</div>
        </section>
      </PullableSheet>
    ),
    { kind: bottomSheetKind, barrierColor: colors.sheetBarrier, placeItems: 'end center' },
  );
}

interface PlayerSheetRowProps {
  readonly label: string;
  readonly detail?: string | undefined;
  readonly icon?: string;
  /** Only of one that can be chosen among others. */
  readonly isSelected?: boolean;
  readonly onTap: () => void;
}

export function PlayerSheetRow(props: PlayerSheetRowProps) {
  const { label, detail, icon, isSelected, onTap } = props;
  // False differs from undefined here: true and false both make the row a radio, while undefined
  // turns choice into false, which spreads to no props at all and leaves an ordinary row.
  const choice = isSelected !== undefined && ({ role: 'radio', isChecked: isSelected } as const);
  return (
    <TapArea {...choice} borderRadius={16} onTap={onTap}>
      <span className={styles.row} data-selected={isSelected}>
        {icon && <Icon image={icon} size={22} />}
        <span className={styles.texts}>
          <span className={styles.label}>{label}</span>
          {detail && <span className={styles.detail}>{detail}</span>}
        </span>
        {isSelected && <Icon image={checkIcon} size={20} />}
      </span>
    </TapArea>
  );
}
