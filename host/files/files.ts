import type { HostFiles } from '../../src/platform/host/files.ts';
import type { HostFolders, Running } from '../service.ts';
export async function createFiles(_folders: HostFolders): Promise<Running<HostFiles>> {
  throw new Error('not built yet');
}
