import type { AppSurface } from '../../core/environment/app_surface.ts';
import { appNotificationsProvider } from '../../core/notifications/app_notification_queue.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import styles from './app_notification_overlay.module.css';
import { HomeNoticeCard } from './home_notice_card.tsx';

interface AppNotificationOverlayProps {
  readonly surface: AppSurface;
  /** The id of the only one to be shown; all by default. */
  readonly only?: string;
}

/** The notices of the whole app, over every page, the newest on top. */
export function AppNotificationOverlay({ surface, only }: AppNotificationOverlayProps) {
  const notices = useProvider(appNotificationsProvider).filter(
    ({ id }) => only === undefined || id === only,
  );
  return (
    <div className={`${styles.overlay} ${styles[surface]}`} aria-live="polite">
      <div className={styles.column}>
        {notices.map((notice) => (
          <HomeNoticeCard key={notice.id} {...{ notice, surface }} />
        ))}
      </div>
    </div>
  );
}
