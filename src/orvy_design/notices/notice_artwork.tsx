/*
 * Gives each kind of notice its colour and its sign. The colours are exported, as the card around
 * the artwork and the activity pill use them too. A new kind needs an entry in both tables, or a
 * case of its own as `activity` has.
 */
import checkCircle from '@material-symbols/svg-400/rounded/check_circle-fill.svg';
import error from '@material-symbols/svg-400/rounded/error-fill.svg';
import info from '@material-symbols/svg-400/rounded/info-fill.svg';
import warning from '@material-symbols/svg-400/rounded/warning-fill.svg';
import type { AppNotificationKind } from '../../core/notifications/app_notification_queue.ts';
import { Icon } from '../icons/icon.tsx';
import { BrandLoader } from '../progress/brand_loader.tsx';
import { colors } from '../theme/colors.ts';
import styles from './notice_artwork.module.css';

export const noticeAccents: Readonly<Record<AppNotificationKind, string>> = {
  info: '#7ea7ff',
  success: '#53d68a',
  warning: '#ffb547',
  error: '#ff6b6b',
  activity: colors.brandRed,
};

/**
 * `activity` is absent, since a loader stands in its place. The check in `NoticeArtwork` has to
 * come before the lookup, which also narrows `kind` to the keys found here.
 */
const ICONS = { info, success: checkCircle, warning, error };

/** Tells by its look what kind of notice it stands on. */
export function NoticeArtwork({ kind }: { kind: AppNotificationKind }) {
  return (
    <span className={styles.badge}>
      {kind === 'activity' ? <BrandLoader size="xs" /> : <Icon image={ICONS[kind]} size={22} />}
    </span>
  );
}
