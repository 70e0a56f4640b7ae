import { execFile } from 'node:child_process';
import { builtProgram } from '../built_program.ts';
import type { KeyPlace } from './key_place.ts';

/** Long enough to type the password that the system may ask for. */
const LIMIT_MS = 30_000;

/** The system's key ring, asked by a process of its own: it may hang, and then only that one ends. */
export const systemKeyRing: KeyPlace = {
  async read(id) {
    const key = await ask('read', id);
    return key ? Buffer.from(key, 'base64') : undefined;
  },
  async keep(id, key) {
    await ask('keep', id, key.toString('base64'));
  },
};

function ask(action: 'read' | 'keep', id: string, key = ''): Promise<string> {
  return new Promise((resolve, reject) => {
    const program = [builtProgram('key_ring'), action, id];
    const limits = { timeout: LIMIT_MS, killSignal: 'SIGKILL' } as const;
    const child = execFile(process.execPath, program, limits, (error, answer) => {
      if (error) reject(error);
      else resolve(answer);
    });
    // It may end before it has read the key; the answer above says why.
    child.stdin?.on('error', () => undefined);
    child.stdin?.end(key);
  });
}
