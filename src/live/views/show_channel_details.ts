/*
 * Chooses the sheet for a long-pressed channel: programme details when something is on air,
 * otherwise the choice of a guide channel.
 */
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import type { Router } from '../../platform/navigator/router.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { EpgNowNext } from '../epg/epg_now_next.ts';
import { showGuideBindingSheet } from './guide_binding_sheet.tsx';
import { showProgrammeDetailsSheet } from './programme_details_sheet.tsx';

interface LongPressedChannel {
  readonly channel: LiveChannel;
  readonly nowNext: EpgNowNext | undefined;
  readonly onWatch: () => void;
}

/** For a long press on a channel: what it shows now, or else where to find its guide. */
export function showChannelDetails(
  router: Router,
  { channels }: OrvyL10n,
  { channel, nowNext, onWatch }: LongPressedChannel,
): void {
  // A missing guide and one that knows only the next programme both count as nothing on air, so a
  // channel with just a later programme opens the guide choice too.
  const programme = nowNext?.current;
  if (!programme) {
    void showGuideBindingSheet(router, channel);
    return;
  }
  void showProgrammeDetailsSheet(router, {
    channel,
    programme,
    actionLabel: channels.watch,
    onAction: onWatch,
  });
}
