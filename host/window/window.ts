import type { HostWindow } from '../../src/platform/host/window.ts';
import type { HostEventHub } from '../events.ts';
import type { Running } from '../service.ts';
export async function createWindow(_events: HostEventHub): Promise<Running<HostWindow>> {
  throw new Error('not built yet');
}
