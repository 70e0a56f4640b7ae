import { readdirSync, readFileSync } from 'node:fs';

/** The only child of this process that runs the engine's program; none when there is none. */
export function enginePid(): number | undefined {
  return readdirSync('/proc').filter(isEngine).map(Number)[0];
}

function isEngine(name: string): boolean {
  if (!/^\d+$/.test(name)) return false;
  try {
    const isOurs = readFileSync(`/proc/${name}/stat`, 'utf8').split(' ')[3] === `${process.pid}`;
    return isOurs && readFileSync(`/proc/${name}/cmdline`, 'utf8').includes('media_engine');
  } catch {
    return false;
  }
}
