import styles from './live_osd.module.css';
import { LiveOsdBanner } from './live_osd_banner.tsx';

/** Names a new channel along the lower edge, without any controls. */
export function LiveOsdFlash(props: Parameters<typeof LiveOsdBanner>[0]) {
  return (
    <div className={styles.flash} data-testid="player:layer:live-osd-flash">
      <LiveOsdBanner {...props} />
    </div>
  );
}
