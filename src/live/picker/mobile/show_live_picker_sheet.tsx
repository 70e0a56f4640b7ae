/*
 * Chooses between two ways to show the same `LiveChannelPicker`, and hands it `close` as its
 * `onSelect`, so that a pick both ends the surface and becomes the result of the promise.
 */
import { showDraggableSheet } from '../../../orvy_design/panels/draggable_sheet.tsx';
import { showSidePanel } from '../../../orvy_design/panels/side_panel.tsx';
import type { MountedPage } from '../../../platform/navigator/mounted_page.ts';
import type { LiveChannelSelection } from '../live_channel_selection.ts';
import { LiveChannelPicker } from './live_channel_picker.tsx';
import styles from './show_live_picker_sheet.module.css';

const HEIGHTS = { initial: 0.7, min: 0.4, max: 0.95 };
const PANEL_BARRIER = '#00000052';

/** Shows the channels over a phone's or tablet's player: from below, or beside the picture when it lies. Ends with the pick. */
export function showLivePickerSheet(page: MountedPage): Promise<LiveChannelSelection | undefined> {
  // Measured once, at the call: a device that is turned later keeps what it has. A square window
  // gets the sheet, as the width must be greater.
  if (window.innerWidth > window.innerHeight) {
    return showSidePanel<LiveChannelSelection>(
      page,
      (close) => (
        <div className={styles.panel} data-testid="live:mobile-side-panel">
          <LiveChannelPicker isInModal isCompact onSelect={close} />
        </div>
      ),
      { barrierColor: PANEL_BARRIER },
    );
  }
  return showDraggableSheet<LiveChannelSelection>(page.router, HEIGHTS, (close) => (
    <div className={styles.sheet}>
      <LiveChannelPicker isInModal onSelect={close} />
    </div>
  ));
}
