/*
 * Ties each event name to the type of its value, so that `listen` can type a listener by the name
 * it gets.
 */
import type { ChannelCall } from './channels.ts';
import type { NetworkKind } from './device.ts';
import type { MediaEvent } from './media.ts';
import type { LifecycleState, WindowEvent } from './window.ts';

/** All that a host tells unasked. */
export interface HostEvents {
  readonly networks: readonly NetworkKind[];
  readonly lifecycle: LifecycleState;
  readonly window: WindowEvent;
  readonly media: MediaEvent;
  readonly channelCall: ChannelCall;
}
