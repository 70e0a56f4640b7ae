import type { HostImages } from '../../src/platform/host/images.ts';
import type { HostHttp } from '../../src/platform/host/http.ts';
import type { PageAccess } from '../server/page_access.ts';
import type { Running } from '../service.ts';
export async function createImages(
  _folder: string,
  _http: HostHttp,
  _access?: PageAccess,
): Promise<Running<HostImages>> {
  throw new Error('not built yet');
}
