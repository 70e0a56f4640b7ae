/*
 * Draws a banner as a coloured dot, a text and, if given, a label with an arrow.
 */
import chevronRight from '@material-symbols/svg-400/rounded/chevron_right.svg';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import { colors } from '../../../orvy_design/theme/colors.ts';
import { TvTappable } from '../../../tv_focus/tv_tappable.tsx';
import styles from './home_banners.module.css';

interface HomeBannerLineProps {
  readonly text: string;
  readonly dotColor?: string;
  readonly actionLabel?: string;
  readonly onTap?: () => void;
}

/** One thing that people should know, and what they can do about it. */
export function HomeBannerLine(props: HomeBannerLineProps) {
  // The dot is red unless the caller picks a colour, so a milder message has to bring its own.
  const { text, dotColor = colors.brandRed, actionLabel, onTap } = props;
  const line = (
    <div className={styles.line}>
      <span className={styles.dot} style={{ background: dotColor }} />
      <p className={styles.text}>{text}</p>
      {actionLabel && (
        <span className={styles.action}>
          {actionLabel}
          <Icon image={chevronRight} size={18} />
        </span>
      )}
    </div>
  );
  // Without onTap the line is plain and takes no focus. With it, the whole line is the target, and
  // the action label is only a part of its picture, not a button of its own.
  if (!onTap) return line;
  return (
    <div className={styles.tappable}>
      <TvTappable borderRadius={radii.banner} onTap={onTap}>
        {line}
      </TvTappable>
    </div>
  );
}
