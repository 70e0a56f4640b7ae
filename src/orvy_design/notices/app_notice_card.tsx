import type { ReactNode } from 'react';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { Icon } from '../icons/icon.tsx';
import { DotSpinner } from '../progress/dot_spinner.tsx';
import { ProgressCircle } from '../progress/progress_circle.tsx';
import { colors } from '../theme/colors.ts';
import styles from './app_notice_card.module.css';

interface AppNoticeCardProps {
  readonly label: string;
  /** Stands before the label, unless something is at work. */
  readonly icon?: string;
  readonly iconColor?: string;
  readonly isBusy?: boolean;
  /** From 0 to 1, while busy; unknown when left out. */
  readonly progress?: number;
  /** Buttons after the label. */
  readonly children?: ReactNode;
}

/** A floating pill that says what goes on, or what could be done about it. */
export function AppNoticeCard(props: AppNoticeCardProps) {
  const { label, icon, iconColor, isBusy = false, progress, children } = props;
  return (
    <div className={styles.card}>
      {isBusy && <Activity progress={progress} />}
      {!isBusy && icon && (
        <span style={{ color: iconColor }}>
          <Icon image={icon} size={18} />
        </span>
      )}
      <p>{label}</p>
      {children && <div className={styles.actions}>{children}</div>}
    </div>
  );
}

function Activity({ progress }: { progress: number | undefined }) {
  const isTv = useIsTvLayout();
  if (isTv && progress === undefined) return <DotSpinner size={16} color={colors.ink} />;
  return <ProgressCircle size={16} value={progress} color={colors.ink} />;
}
