/*
 * Shows a failure message with a button to retry and one to close. It keeps no state: the caller
 * owns the message and both actions.
 */
import close from '@material-symbols/svg-400/rounded/close-fill.svg';
import error from '@material-symbols/svg-400/rounded/error-fill.svg';
import { useTexts } from '../../core/texts/use_texts.ts';
import { Icon } from '../icons/icon.tsx';
import { OutlinedButton, RaisedButton } from './button.tsx';
import styles from './error_retry_view.module.css';

/** What went wrong, and the two ways on. */
export function ErrorRetryView(props: {
  message: string;
  onClose: () => void;
  onRetry: () => void;
}) {
  // The button words come from the shared texts, while the message must arrive ready to read. The
  // alert role lets screen readers announce it when the view appears.
  const { common } = useTexts();
  return (
    <div className={styles.view} role="alert">
      <Icon image={error} size={48} className={styles.icon} />
      <p className={styles.message}>{props.message}</p>
      <div className={styles.buttons}>
        <RaisedButton onPressed={props.onRetry}>{common.retry}</RaisedButton>
        <OutlinedButton icon={close} onPressed={props.onClose}>
          {common.close}
        </OutlinedButton>
      </div>
    </div>
  );
}
