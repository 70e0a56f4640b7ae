import { setTimeout as wait } from 'node:timers/promises';
import type { StartOptions } from './arguments.ts';
import { knock, type Welcome } from './door.ts';
import { FolderLock, readOwner } from './folder_lock.ts';
import { OWN_BUILD } from './own_build.ts';
import { runHost } from './run_host.ts';
import { StartError } from './start_error.ts';

const ASK_AGAIN_MS = 200;
/** Longer than a host may take to end. */
const PATIENCE_MS = 15_000;

/**
 * Runs a host on the data folder, or leads to the one that is already there. One of another build
 * gives way: its pages and ours don't fit together.
 */
export async function start(options: StartOptions): Promise<void> {
  const { dataFolder } = options;
  for (const deadline = Date.now() + PATIENCE_MS; ; await wait(ASK_AGAIN_MS)) {
    const lock = await FolderLock.take(dataFolder);
    if (lock) return runHost(options, lock);
    // After the look at the folder: a host that hung has often ended since it was asked.
    if (Date.now() > deadline) {
      const { pid = 'unknown' } = (await readOwner(dataFolder)) ?? {};
      throw new StartError(
        `Another Orvy (process ${pid}) uses the data folder ${dataFolder} but doesn't answer. End it, or choose another folder with --data DIR.`,
      );
    }
    const welcome = await askRunningHost(options);
    if (welcome) return tell(welcome);
  }
}

async function askRunningHost(options: StartOptions): Promise<Welcome | undefined> {
  const owner = await readOwner(options.dataFolder);
  try {
    if (owner?.build === OWN_BUILD) return await knock(owner, options);
    // Earlier versions understand this too.
    if (owner) process.kill(owner.pid, 'SIGTERM');
  } catch {
    // It is just starting or ending: the next look will tell.
  }
  return undefined;
}

function tell(welcome: Welcome): void {
  if ('refused' in welcome) {
    throw new StartError(
      `Orvy is already running, and can't take other values for ${welcome.refused.join(', ')} now. End it first, or choose another data folder with --data DIR.`,
    );
  }
  if (welcome.shown) console.log('Orvy is already running: its window is in front now.');
  else console.log(`Orvy is ready: ${welcome.address}`);
}
