/*
 * Draws one key as a grid cell as wide as its span, around a focusable element that takes presses
 * and long presses.
 */
import type { ReactNode } from 'react';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import styles from './on_screen_keyboard.module.css';

interface KeyProps {
  /** What it types or does. */
  readonly label: string;
  readonly span?: number;
  /**
   * Reaches the style sheet as data-on, like isMain as data-main; neither changes what a press
   * does.
   */
  readonly isOn?: boolean;
  readonly isMain?: boolean;
  readonly autofocus?: boolean;
  readonly onPress: () => void;
  readonly onLongPress?: () => void;
  readonly children: ReactNode;
}

/**
 * The label is also the spoken name, so a key that shows just an icon still has one.
 */
export function Key(props: KeyProps) {
  const { label, span = 1, isOn = false, isMain = false, children } = props;
  return (
    <div style={{ gridColumn: `span ${span}` }}>
      <TvFocusable
        region="tv-overlay"
        label={`key:${label}`}
        spokenName={label}
        borderRadius={10}
        autofocus={props.autofocus}
        onSelect={props.onPress}
        onLongPress={props.onLongPress}
      >
        <div className={styles.key} data-on={isOn} data-main={isMain}>
          {children}
        </div>
      </TvFocusable>
    </div>
  );
}
