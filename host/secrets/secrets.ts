import type { HostSecrets } from '../../src/platform/host/secrets.ts';
import type { Running } from '../service.ts';
export async function createSecrets(_folder: string): Promise<Running<HostSecrets>> {
  throw new Error('not built yet');
}
