import type { ReactNode } from 'react';
import { AlertDialog } from './alert_dialog.tsx';
import { ConfirmDialogActions, type ConfirmDialogActionsProps } from './confirm_dialog_actions.tsx';
import styles from './dialogs.module.css';

export interface ConfirmDialogProps extends ConfirmDialogActionsProps {
  readonly title: string;
  readonly message?: string;
  readonly detail?: string;
  /** What else is needed, such as a password. */
  readonly children?: ReactNode;
}

/** Asks before something is done. To ask and wait for the answer, use `askToConfirm`. */
export function ConfirmDialog(props: ConfirmDialogProps) {
  const { title, message, detail, children, ...actions } = props;
  const text =
    message || detail ? (
      <>
        {message && <p className={styles.message}>{message}</p>}
        {detail && <p className={styles.detail}>{detail}</p>}
      </>
    ) : undefined;
  return (
    <AlertDialog title={title} text={text}>
      {children && <div className={styles.content}>{children}</div>}
      <ConfirmDialogActions {...actions} />
    </AlertDialog>
  );
}
