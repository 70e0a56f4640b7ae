import type { CSSProperties } from 'react';
import type { OrvyNoteTone } from '../../app/enumerations/app.ts';
import { Icon } from '../icons/icon.tsx';
import styles from './rows.module.css';

/** A remark below or between rows. */
export function LabelNote(props: {
  text: string;
  icon?: string;
  tone?: OrvyNoteTone;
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
