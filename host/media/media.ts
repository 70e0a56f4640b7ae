import type { HostMedia } from '../../src/platform/host/media.ts';
import type { HostEventHub } from '../events.ts';
import type { Running } from '../service.ts';
export async function createMedia(_events: HostEventHub): Promise<Running<HostMedia>> {
  throw new Error('not built yet');
}
