import { LiveOsdBanner } from '../controls/live_osd/live_osd_banner.tsx';
import styles from './live_osd_flash.module.css';

/** Names a new channel along the lower edge, without any controls. */
export function LiveOsdFlash(props: Parameters<typeof LiveOsdBanner>[0]) {
  return (
    <div className={styles.flash} data-testid="player:layer:live-osd-flash">
      <LiveOsdBanner {...props} />
    </div>
  );
}
