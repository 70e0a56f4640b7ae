import { AppNoticeCard } from '../orvy_design/notices/app_notice_card.tsx';
import styles from './update_pill.module.css';
import { useUpdateProgress } from './use_update_progress.ts';

/** Says over the pages how far an update has come. */
export function UpdatePill() {
  const progress = useUpdateProgress();
  if (!progress) return null;
  return (
    <div className={styles.pill}>
      <AppNoticeCard isBusy label={progress.label} progress={progress.fraction} />
    </div>
  );
}
