import { radii } from '../../orvy_design/theme/app_theme.ts';
import { useIsTvLayout } from '../../orvy_design/theme/theme_scope.tsx';
import { TvPageFocusable } from '../../tv_focus/tv_page_focusable.tsx';
import styles from './pill_button.module.css';

export interface PillButtonProps {
  readonly text: string;
  readonly focusId: string;
  /** The one that leads on. */
  readonly isMain?: boolean;
  /** Where a remote control begins; the main one, unless told otherwise. */
  readonly isFirst?: boolean;
  readonly onSelect: () => void;
}

/** A button for every surface, with finger, mouse, keyboard and remote. */
export function PillButton(props: PillButtonProps) {
  const { text, focusId, isMain = false, isFirst = isMain, onSelect } = props;
  const isTv = useIsTvLayout();
  return (
    <TvPageFocusable
      borderRadius={radii.pill}
      label={focusId}
      autofocus={isTv && isFirst}
      priority={isFirst ? 1 : 0}
      onSelect={onSelect}
    >
      <span className={styles.pill} data-main={isMain}>
        {text}
      </span>
    </TvPageFocusable>
  );
}
