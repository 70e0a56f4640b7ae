/*
 * Draws a short text with an optional icon before it. The tone reaches the stylesheet as a data
 * attribute, neutral unless another is given.
 */
import type { CSSProperties } from 'react';
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { Icon } from '../icons/icon.tsx';
import styles from './rows.module.css';

/**
 * The type of the same name is derived from this value, so the tones are listed only once.
 */
export const OrvyNoteTone = enumeration('OrvyNoteTone', ['neutral', 'warning']);
export type OrvyNoteTone = ValueOf<typeof OrvyNoteTone>;

/** A remark below or between rows. */
export function LabelNote(props: {
  text: string;
  icon?: string;
  tone?: OrvyNoteTone;
  /**
   * Takes what CSS takes for a padding; a bare number means pixels.
   */
  inset?: CSSProperties['padding'];
}) {
  const { text, icon, tone = 'neutral', inset } = props;
  return (
    <div className={styles.note} data-tone={tone} style={{ padding: inset }}>
      {icon && <Icon image={icon} size={16} className={styles.noteIcon} />}
      <p>{text}</p>
    </div>
  );
}
