import { TvTappable } from '../../tv_focus/tv_tappable.tsx';
import styles from './switch.module.css';
import { Switch } from './switch.tsx';

interface SwitchButtonProps {
  /** What it switches, for those who can't see where it stands. */
  readonly name: string;
  readonly isOn: boolean;
  readonly onChanged: (isOn: boolean) => void;
  readonly focusId?: string;
}

/** A switch to be pressed by itself, beside something else to press. */
export function SwitchButton({ name, isOn, onChanged, focusId }: SwitchButtonProps) {
  return (
    <TvTappable
      role="switch"
      isChecked={isOn}
      spokenName={name}
      label={focusId}
      borderRadius={12}
      onTap={() => onChanged(!isOn)}
    >
      <span className={styles.room}>
        <Switch isOn={isOn} />
      </span>
    </TvTappable>
  );
}
