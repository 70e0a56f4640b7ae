/*
 * Renders the question whether to quit and reports the answer through one callback, true for quit
 * and false for cancel. On a TV layout the two choices are focusable pills for the remote;
 * elsewhere they are ordinary dialog buttons. Both layouts share the same two handlers, so they
 * can't differ in what they answer. Nothing here closes the dialog or quits: `runBackExitFlow`
 * passes its `close` as the callback and acts on the result.
 */
import { useTexts } from '../../core/texts/use_texts.ts';
import { FilledButton, TextButton } from '../../orvy_design/controls/button.tsx';
import { AlertDialog, DialogButtons } from '../../orvy_design/dialogs/alert_dialog.tsx';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import styles from './exit_dialog.module.css';

interface ExitDialogProps {
  readonly onAnswer: (wantsToQuit: boolean) => void;
}

export function ExitDialog({ onAnswer }: ExitDialogProps) {
  const { common, shell } = useTexts();
  const isTv = useIsTvLayout();
  const cancel = () => onAnswer(false);
  const quit = () => onAnswer(true);
  return (
    <AlertDialog title={shell.quitQuestion}>
      <DialogButtons>
        {isTv ? (
          <>
            <ExitDialogButton label={common.cancel} autofocus onPressed={cancel} />
            <ExitDialogButton label={shell.quit} confirm onPressed={quit} />
          </>
        ) : (
          <>
            <TextButton onPressed={cancel}>{common.cancel}</TextButton>
            <FilledButton onPressed={quit}>{shell.quit}</FilledButton>
          </>
        )}
      </DialogButtons>
    </AlertDialog>
  );
}

interface ExitDialogButtonProps {
  readonly label: string;
  readonly onPressed: () => void;
  /** Whether it quits. */
  readonly confirm?: boolean;
  /**
   * Set on cancel alone, so the focus starts on the harmless choice and a hasty press doesn't
   * quit.
   */
  readonly autofocus?: boolean;
}

/**
 * The focus label comes from `confirm`, not from the translated text, so it stays the same in
 * every language. With `autofocus` the priority is 100, otherwise 0.
 */
function ExitDialogButton(props: ExitDialogButtonProps) {
  const { label, onPressed, confirm = false, autofocus = false } = props;
  return (
    <TvFocusable
      region="tv-overlay"
      label={confirm ? 'exit:confirm' : 'exit:cancel'}
      autofocus={autofocus}
      isEntryPoint
      priority={autofocus ? 100 : 0}
      borderRadius={999}
      onSelect={onPressed}
    >
      <div className={styles.pill} data-confirm={confirm}>
        {label}
      </div>
    </TvFocusable>
  );
}
