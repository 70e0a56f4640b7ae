import type { HostDatabases } from '../../src/platform/host/databases.ts';
import type { Running } from '../service.ts';
export async function createDatabases(): Promise<Running<HostDatabases>> {
  throw new Error('not built yet');
}
