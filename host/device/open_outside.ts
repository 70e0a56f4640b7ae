import { spawn } from 'node:child_process';
import { HostError } from '../../src/platform/host/errors.ts';

/** Opens a web address in the system's own browser. */
export async function openOutside(address: string): Promise<void> {
  const [program, ...words] = openingCommand(address);
  await new Promise<void>((resolve, reject) => {
    // No shell reads the address, and the browser may outlive us.
    const opener = spawn(program, words, { stdio: 'ignore', detached: true });
    opener.once('spawn', resolve);
    opener.once('error', (cause) =>
      reject(new HostError('NOT_SUPPORTED', 'This system has no program to open it.', { cause })),
    );
    opener.unref();
  });
}

export function openingCommand(
  address: string,
  system: NodeJS.Platform = process.platform,
): readonly [string, ...string[]] {
  const url = URL.canParse(address) ? new URL(address) : undefined;
  if (url?.protocol !== 'http:' && url?.protocol !== 'https:') {
    throw new HostError('ADDRESS_REFUSED', 'Only web addresses can be opened outside.');
  }
  if (system === 'darwin') return ['open', url.href];
  if (system === 'win32') return ['rundll32', 'url.dll,FileProtocolHandler', url.href];
  return ['xdg-open', url.href];
}
