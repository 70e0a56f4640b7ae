import { showSidePanel } from '../../../orvy_design/panels/side_panel.tsx';
import type { MountedPage } from '../../../platform/navigator/mounted_page.ts';
import { isTyping } from '../../../platform/screen/is_typing.ts';
import type { LiveChannelSelection } from '../live_channel_selection.ts';
import { LiveChannelPickerPanel, type PickHandler } from './live_channel_picker_panel.tsx';

interface PickerPanelOptions {
  readonly currentChannelId?: string;
  readonly initialGroupKey?: string;
  /** Plays the pick while the panel stays open; without it a pick closes the panel. */
  readonly onPicked?: PickHandler;
  readonly autoDismissMs?: number;
  /** Closes the panel when it is aborted. */
  readonly signal?: AbortSignal;
}

/** Slides the channels of all groups in from the left. Ends when it closes, with the pick if there was one. */
export async function showLiveChannelPickerPanel(
  page: MountedPage,
  { autoDismissMs, signal, ...options }: PickerPanelOptions = {},
): Promise<LiveChannelSelection | undefined> {
  // Whoever searches in the header by now would lose the letters that follow.
  if (isTyping()) return undefined;
  return showSidePanel<LiveChannelSelection>(
    page,
    (close) => {
      signal?.addEventListener('abort', () => close());
      return <LiveChannelPickerPanel {...options} onClose={close} />;
    },
    { autoDismissMs },
  );
}
