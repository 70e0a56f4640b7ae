import { useId, type ReactNode } from 'react';
import { ScrollingText } from '../text/scrolling_text.tsx';
import styles from './dialogs.module.css';

interface AlertDialogProps {
  readonly title: string;
  /** What it says, which screen readers tell with the title. */
  readonly text?: ReactNode;
  /** What is to be done, with the buttons at the end. */
  readonly children: ReactNode;
}

/** A question or message that wants an answer before anything else goes on. */
export function AlertDialog({ title, text, children }: AlertDialogProps) {
  const id = useId();
  const [titleId, textId] = [`${id}title`, `${id}text`];
  return (
    <section
      role="alertdialog"
      aria-modal
      aria-labelledby={titleId}
      aria-describedby={text === undefined ? undefined : textId}
      className={styles.dialog}
    >
      <h2 id={titleId} className={styles.title}>
        {title}
      </h2>
      {text !== undefined && (
        <ScrollingText id={textId} className={styles.text}>
          {text}
        </ScrollingText>
      )}
      {children}
    </section>
  );
}

/** The buttons at the end of a dialog. Where they don't fit beside each other, the last is on top. */
export function DialogButtons({ children }: { children: ReactNode }) {
  return <div className={styles.buttons}>{children}</div>;
}
