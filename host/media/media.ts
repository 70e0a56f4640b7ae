import type { HostMedia } from '../../src/platform/host/media.ts';
import type { HostEventHub } from '../events.ts';
import type { PageAccess } from '../server/page_access.ts';
import type { Running } from '../service.ts';
export async function createMedia(
  _events: HostEventHub,
  _access?: PageAccess,
): Promise<Running<HostMedia>> {
  throw new Error('not built yet');
}
