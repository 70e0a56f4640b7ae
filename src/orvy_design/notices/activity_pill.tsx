/*
 * Turns the state of background work into a notice card: a busy one while the phase is `running`,
 * and one with a check mark in any other phase. The pill stays in the document while hidden and
 * only changes `data-visible`, so its `status` region is already there when the label changes.
 */
import checkCircle from '@material-symbols/svg-400/rounded/check_circle-fill.svg';
import { activityPillProvider } from '../../core/notifications/activity_pill_state.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import styles from './activity_pill.module.css';
import { AppNoticeCard } from './app_notice_card.tsx';
import { noticeAccents } from './notice_artwork.tsx';

/** Says for a moment that work in the background began or ended. */
export function ActivityPill() {
  const { phase, isVisible, categories } = useProvider(activityPillProvider);
  const { activity } = useTexts();
  // An empty list counts as `sync`, so there is a label in any case; with more than one category
  // the label is that for `both`.
  const [first = 'sync', ...others] = categories;
  const isRunning = phase === 'running';
  return (
    <div role="status" className={styles.pill} data-visible={isVisible}>
      <AppNoticeCard
        isBusy={isRunning}
        icon={checkCircle}
        iconColor={noticeAccents.success}
        label={isRunning ? activity[others.length > 0 ? 'both' : first] : activity.done}
      />
    </div>
  );
}
