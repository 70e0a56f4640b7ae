/*
 * Draws the two answers that end a confirmation, the cancelling one first. The tone decides which
 * of them is the filled button and which icon the confirming one falls back to. The focus props,
 * together with whether a TV dialog lies around them, decide who starts with the focus. No state
 * is kept here: the busy flag and both callbacks come from the owner.
 */
import check from '@material-symbols/svg-400/rounded/check.svg';
import remove from '@material-symbols/svg-400/rounded/delete.svg';
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { FilledButton, OutlinedButton, TextButton } from '../controls/button.tsx';
import { DialogButtons } from './alert_dialog.tsx';
import styles from './dialogs.module.css';
import { useIsInTvDialog } from './tv_dialog_frame.tsx';

export const OrvyActionTone = enumeration('OrvyActionTone', ['neutral', 'destructive']);
export type OrvyActionTone = ValueOf<typeof OrvyActionTone>;

export interface ConfirmDialogActionsProps {
  readonly confirmLabel: string;
  /** Without it the button is disabled. */
  readonly onConfirm?: (() => void) | undefined;
  readonly confirmIcon?: string;
  /** "Cancel" when left out. */
  readonly cancelLabel?: string;
  readonly onCancel?: (() => void) | undefined;
  readonly tone?: OrvyActionTone;
  /** While what was confirmed is being done. */
  readonly isBusy?: boolean;
  /** Who has the focus first; on a TV the one that cancels, when neither is said. */
  readonly focusCancel?: boolean;
  /**
   * Wins over `focusCancel` when both are set.
   */
  readonly focusConfirm?: boolean;
}

export function ConfirmDialogActions(props: ConfirmDialogActionsProps) {
  const { confirmLabel, onConfirm, onCancel, isBusy = false, focusConfirm = false } = props;
  // With neither focus prop, Cancel starts with the focus inside a TV dialog and no button does
  // elsewhere; `focusCancel={false}` turns that off on a TV too.
  const isInTvDialog = useIsInTvDialog();
  const texts = useTexts();
  const isDestructive = props.tone === 'destructive';
  // A destructive question shifts the weight: cancelling is filled and confirming merely outlined.
  // A tone left out counts as neutral.
  const Cancel = isDestructive ? FilledButton : TextButton;
  const Confirm = isDestructive ? OutlinedButton : FilledButton;
  // While busy, Cancel is marked `aria-disabled` and not `disabled`, because a disabled button
  // can't hold the focus.
  return (
    <DialogButtons>
      <Cancel
        className={isDestructive ? `${styles.roomy} ${styles.calm}` : ''}
        autoFocus={!focusConfirm && (props.focusCancel ?? isInTvDialog)}
        aria-disabled={isBusy}
        onPressed={onCancel}
      >
        {props.cancelLabel ?? texts.common.cancel}
      </Cancel>
      <Confirm
        className={isDestructive ? `${styles.roomy} ${styles.destructive}` : ''}
        icon={props.confirmIcon ?? (isDestructive ? remove : check)}
        autoFocus={focusConfirm}
        isBusy={isBusy}
        onPressed={onConfirm}
      >
        {confirmLabel}
      </Confirm>
    </DialogButtons>
  );
}
