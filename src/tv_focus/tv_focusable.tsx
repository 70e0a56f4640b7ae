import type { CSSProperties, MouseEvent, ReactNode } from 'react';
import { usePress } from './keys/use_press.ts';
import type { PressActions } from './keys/use_press.ts';
import { useFocusTarget } from './scope/use_focus_target.ts';
import type { FocusTargetOptions } from './scope/use_focus_target.ts';
import type { CheckableProps } from './tap_area.tsx';
import styles from './tv_focusable.module.css';

export interface TvFocusableProps extends FocusTargetOptions, PressActions, CheckableProps {
  readonly children: ReactNode;
  /** Corner radius of the clip and the ring. */
  readonly borderRadius: number;
  /** How large it gets while it has the focus. */
  readonly focusScale?: number;
  /** Whether the focus brightens it; yes by default. */
  readonly tint?: boolean;
  /** Room around it, outside of the ring, as CSS `padding`. */
  readonly outerInset?: CSSProperties['padding'];
}

/**
 * An element that the remote can focus and press. The focus is drawn by style alone, so that moving
 * it redraws only the views that ask for `onFocusChange`.
 */
export function TvFocusable(props: TvFocusableProps) {
  const {
    borderRadius,
    focusScale,
    tint = true,
    outerInset,
    onSelect,
    spokenName,
    children,
  } = props;
  const target = useFocusTarget(props);
  const press = usePress(props);
  return (
    <div
      {...press}
      {...target}
      onBlur={(event) => {
        press.onBlur();
        target.onBlur(event);
      }}
      onMouseDown={keepFocus}
      className={styles.target}
      data-focus-id={props.label}
      role={props.role ?? (onSelect ? 'button' : spokenName && 'group')}
      aria-checked={props.isChecked}
      aria-label={spokenName}
      style={
        {
          padding: outerInset,
          '--corner-radius': `${borderRadius}px`,
          '--focus-scale': focusScale,
        } as CSSProperties
      }
      tabIndex={0}
    >
      <div className={focusScale ? `${styles.scaled} ${styles.growing}` : styles.scaled}>
        <div className={tint ? `${styles.content} ${styles.tinted}` : styles.content}>
          {children}
        </div>
      </div>
    </div>
  );
}

/** The focus belongs to the keys: a tap selects without moving it. */
function keepFocus(event: MouseEvent<HTMLElement>): void {
  const hit =
    event.target instanceof Element && event.target.closest('input, textarea, [tabindex]');
  if (hit === event.currentTarget) event.preventDefault();
}
