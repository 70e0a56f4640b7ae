/*
 * Draws one notice of the app's queue, with its artwork, title and message in the current
 * language. It keeps no state of its own: the close button and the swipe both ask the queue to
 * dismiss the notice by its id, and the card goes when the queue no longer lists it.
 */
import close from '@material-symbols/svg-400/rounded/close-fill.svg';
import type { CSSProperties } from 'react';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import {
  AppNotification,
  appNotificationsProvider,
} from '../../core/notifications/app_notification_queue.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { IconButton } from '../controls/icon_button.tsx';
import styles from './home_notice_card.module.css';
import { NoticeArtwork, noticeAccents } from './notice_artwork.tsx';
import { useSwipeUp } from './use_swipe_up.ts';

interface HomeNoticeCardProps {
  readonly notice: AppNotification;
  readonly surface: AppSurface;
}

/**
 * The surface decides how a notice can be dismissed: by swipe or button on `mobile`, by button on
 * other surfaces, and not from the card at all on `tv`.
 */
export function HomeNoticeCard({ notice, surface }: HomeNoticeCardProps) {
  const texts = useTexts();
  const providers = useProviders();
  // The notifier is read only when something is dismissed, so the card doesn't follow the whole
  // queue.
  const dismiss = () => providers.read(appNotificationsProvider.notifier).dismiss(notice.id);
  // Hooks must run on each render, so this one is called on every surface; its handlers reach the
  // element on `mobile` alone, as spreading `false` adds nothing.
  const swipe = useSwipeUp(dismiss);
  // Without a message the paragraph is left out.
  const message = AppNotification.messageOf(notice, texts);
  return (
    <section
      className={styles.card}
      style={{ '--accent': noticeAccents[notice.kind] } as CSSProperties}
      {...(surface === 'mobile' && swipe)}
    >
      <NoticeArtwork kind={notice.kind} />
      <div className={styles.texts}>
        <h2>{AppNotification.titleOf(notice, texts)}</h2>
        {message && <p>{message}</p>}
      </div>
      {/* The remote stays with the page: the card would take the focus along when it goes. */}
      {surface !== 'tv' && (
        <IconButton
          className={styles.close}
          icon={close}
          iconSize={18}
          label={texts.common.close}
          onPressed={dismiss}
        />
      )}
    </section>
  );
}
