import type { ReactNode } from 'react';
import { FilledButton } from '../controls/button.tsx';
import { bringIntoSight } from '../layout/bring_into_sight.ts';
import { ProgressCircle } from '../progress/progress_circle.tsx';
import styles from './form_parts.module.css';

/** Fields and buttons, one below the other. Browsers keep passwords for forms only. */
export function Form({ children }: { children: ReactNode }) {
  return (
    <form className={styles.form} onSubmit={(event) => event.preventDefault()}>
      {children}
    </form>
  );
}

/** What went wrong, above the button that tries again. */
export function FormError({ text }: { text: string | undefined }) {
  return text === undefined ? null : (
    <p ref={bringIntoSight} role="alert" className={styles.error}>
      {text}
    </p>
  );
}

/** What goes on without anybody's doing. */
export function FormStatus({ text, isBusy }: { text: string; isBusy: boolean }) {
  return (
    <p role="status" className={styles.status}>
      {isBusy && <ProgressCircle size={16} />}
      {text}
    </p>
  );
}

interface SubmitButtonProps {
  readonly text: string;
  readonly isBusy?: boolean;
  /** Where a remote begins. */
  readonly autofocus?: boolean;
  /** The button is disabled without it. */
  readonly onSubmit: (() => void) | undefined;
}

export function SubmitButton({ text, isBusy, autofocus, onSubmit }: SubmitButtonProps) {
  return (
    <FilledButton
      className={styles.submit}
      isBusy={isBusy}
      autoFocus={autofocus}
      onPressed={onSubmit}
    >
      {text}
    </FilledButton>
  );
}

/** Ways on that few people need. */
export function FormLinks({ children }: { children: ReactNode }) {
  return <div className={styles.links}>{children}</div>;
}
