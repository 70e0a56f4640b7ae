import type { HostChannels } from '../../src/platform/host/channels.ts';
import type { HostEventHub } from '../events.ts';
import type { Running } from '../service.ts';
export async function createChannels(_events: HostEventHub): Promise<Running<HostChannels>> {
  throw new Error('not built yet');
}
