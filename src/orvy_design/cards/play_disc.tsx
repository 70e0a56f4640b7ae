import play from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import { Icon } from '../icons/icon.tsx';
import styles from './play_disc.module.css';

/** What a press on the card does; appears while it is pointed at. */
export function PlayDisc({ size, isShown }: { size: number; isShown: boolean }) {
  return (
    <span className={styles.disc} data-shown={isShown} style={{ width: size, height: size }}>
      <Icon image={play} size={Math.round(size * 0.63)} />
    </span>
  );
}
