import forwardIcon from '@material-symbols/svg-400/rounded/forward_10.svg';
import rewindIcon from '@material-symbols/svg-400/rounded/replay_10.svg';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import styles from './gestures.module.css';

/** Says how far double taps have skipped, on the side where they fell. */
export function PlayerSeekHint({ seconds }: { seconds: number }) {
  return (
    <div className={styles.hint} data-forward={seconds > 0}>
      <div className={styles.hintBadge}>
        <Icon image={seconds > 0 ? forwardIcon : rewindIcon} size={34} />
        {Math.abs(seconds)}s
      </div>
    </div>
  );
}
