import type { HostHttp } from '../../src/platform/host/http.ts';
import type { Running } from '../service.ts';
export async function createHttp(): Promise<Running<HostHttp>> {
  throw new Error('not built yet');
}
