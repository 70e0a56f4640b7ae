import type { HostPreferences } from '../../src/platform/host/preferences.ts';
import type { Running } from '../service.ts';
export async function createPreferences(_folder: string): Promise<Running<HostPreferences>> {
  throw new Error('not built yet');
}
