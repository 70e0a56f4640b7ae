import { useId, type ReactNode } from 'react';
import styles from './dialogs.module.css';

interface AlertDialogProps {
  readonly title: string;
  /** What it says, and its buttons at the end. */
  readonly children: ReactNode;
}

/** A question or message that wants an answer before anything else goes on. */
export function AlertDialog({ title, children }: AlertDialogProps) {
  const titleId = useId();
  return (
    <section role="alertdialog" aria-modal aria-labelledby={titleId} className={styles.dialog}>
      <h2 id={titleId} className={styles.title}>
        {title}
      </h2>
      {children}
    </section>
  );
}

/** The buttons at the end of a dialog. Where they don't fit beside each other, the last is on top. */
export function DialogButtons({ children }: { children: ReactNode }) {
  return <div className={styles.buttons}>{children}</div>;
}
