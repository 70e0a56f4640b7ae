import { HostError } from '../../src/platform/host/errors.ts';
import { openWithSystem } from './open_with_system.ts';

/** Opens a web address in the system's own browser, and nothing else. */
export async function openOutside(address: string): Promise<void> {
  await openWithSystem(webAddress(address));
}

function webAddress(address: string): string {
  const url = URL.canParse(address) ? new URL(address) : undefined;
  if (url?.protocol === 'http:' || url?.protocol === 'https:') return url.href;
  throw new HostError('ADDRESS_REFUSED', 'Only web addresses can be opened outside.');
}
