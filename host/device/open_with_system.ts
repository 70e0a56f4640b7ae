import { spawn } from 'node:child_process';
import { HostError } from '../../src/platform/host/errors.ts';

/** Some openers stay as long as the program that they started. */
const FAILS_WITHIN_MS = 3000;

/** Hands a file or an address to the program that the system has for it. */
export async function openWithSystem(target: string): Promise<void> {
  const [program, ...words] = openingCommand(target);
  // No shell reads the words, and what they open may outlive us.
  const opener = spawn(program, words, { stdio: 'ignore', detached: true });
  opener.unref();
  await new Promise<void>((resolve, reject) => {
    const fail = (cause?: Error): void =>
      reject(new HostError('NOT_SUPPORTED', 'This system has no program to open it.', { cause }));
    opener.once('error', fail);
    opener.once('exit', (code) => (code === 0 ? resolve() : fail()));
    setTimeout(resolve, FAILS_WITHIN_MS).unref();
  });
}

export function openingCommand(
  target: string,
  system: NodeJS.Platform = process.platform,
): readonly [string, ...string[]] {
  if (system === 'darwin') return ['open', target];
  if (system === 'win32') return ['rundll32', 'url.dll,FileProtocolHandler', target];
  return ['xdg-open', target];
}
