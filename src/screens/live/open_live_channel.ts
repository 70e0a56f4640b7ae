/*
 * Selects first and navigates second, so the live page already finds its channel when it opens. If
 * it is open already, the selection alone changes the channel.
 */
import { currentLiveChannelProvider } from '../../live/providers/current_live_channel.ts';
import type { Router } from '../../platform/navigator/router.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';

/** Has the live page show a channel. */
export function openLiveChannel(providers: Reader, router: Router, channel: LiveChannel): void {
  providers.read(currentLiveChannelProvider.notifier).select(channel);
  router.go('/live');
}
