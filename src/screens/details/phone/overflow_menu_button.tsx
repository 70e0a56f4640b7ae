/*
 * Shows a button that opens a popup menu and runs the action of the entry chosen there. The menu
 * reports its result through a promise, so the action starts only after a choice has been made.
 */
import moreIcon from '@material-symbols/svg-400/rounded/more_vert.svg';
import { useRef } from 'react';
import { Tooltip } from '../../../orvy_design/controls/tooltip.tsx';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { showPopupMenu } from '../../../orvy_design/panels/popup_menu.tsx';
import { playHaptic } from '../../../platform/haptics/play_haptic.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { TapArea } from '../../../tv_focus/tap_area.tsx';
import styles from './phone.module.css';

export interface DetailsActionMenuItem {
  readonly icon: string;
  readonly text: string;
  readonly onSelected: () => void;
}

interface OverflowMenuButtonProps {
  /**
   * An empty list hides the button altogether.
   */
  readonly entries: readonly DetailsActionMenuItem[];
  readonly label: string;
  /** Without a ground of its own. */
  readonly isFlat?: boolean;
}

/** Opens a menu below itself. */
export function OverflowMenuButton({ entries, label, isFlat = false }: OverflowMenuButtonProps) {
  const router = useRouter();
  const button = useRef<HTMLDivElement>(null);
  const open = async () => {
    // Measured at each press, since the button may have moved since it was rendered. The menu is
    // anchored to its lower right corner.
    const { right = 0, bottom = 0 } = button.current?.getBoundingClientRect() ?? {};
    // Each entry is its own value, so the result already carries the action to run and needs no
    // lookup.
    const chosen = await showPopupMenu(
      router,
      { x: right, y: bottom },
      entries.map((entry) => ({ ...entry, value: entry })),
    );
    // Closing the menu without a choice ends here, with neither haptics nor an action.
    if (!chosen) return;
    playHaptic('selectionClick');
    chosen.onSelected();
  };
  if (entries.length === 0) return null;
  return (
    <Tooltip text={label}>
      <div ref={button}>
        <TapArea borderRadius={20} spokenName={label} onTap={() => void open()}>
          <span className={styles.iconButton} data-flat={isFlat}>
            <Icon image={moreIcon} size={22} />
          </span>
        </TapArea>
      </div>
    </Tooltip>
  );
}
