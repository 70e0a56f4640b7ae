/*
 * Stacks the idle panel above the channel picker. The picker is there whatever the panel shows, so
 * a channel can be picked during a start or after a failure.
 */
import type { LiveChannelSelection } from '../../../live/picker/live_channel_selection.ts';
import { LiveChannelPicker } from '../../../live/picker/mobile/live_channel_picker.tsx';
import type { IdlePanelProps } from './desktop_idle_panel.tsx';
import { MobileIdlePanel } from './mobile_idle_panel.tsx';
import styles from './mobile_theater_layout.module.css';

interface MobileTheaterLayoutProps extends IdlePanelProps {
  readonly onSelect: (selection: LiveChannelSelection) => void;
}

/** The place of the picture and the channels, as they will be once one plays. */
export function MobileTheaterLayout({ onSelect, ...idle }: MobileTheaterLayoutProps) {
  // `onSelect` goes to the picker alone; the rest of the props pass to the panel unchanged, so a
  // new idle prop needs no change here.
  return (
    <div className={styles.layout}>
      <div className={styles.stage}>
        <div className={styles.picture}>
          <MobileIdlePanel {...idle} />
        </div>
      </div>
      <div className={styles.channels}>
        <LiveChannelPicker onSelect={onSelect} />
      </div>
    </div>
  );
}
