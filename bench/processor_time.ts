import { readdirSync, readFileSync } from 'node:fs';

/** Hundredths of a second, on all systems of today. */
const TICKS_PER_SECOND = 100;

interface Process {
  readonly pid: number;
  readonly parent: number;
  readonly seconds: number;
}

/** Seconds that this process and all that it started have worked so far. Linux tells it. */
export function processorTime(): number {
  const processes = readdirSync('/proc').flatMap(readProcess);
  const timeOf = (pid: number): number =>
    processes
      .filter(({ parent }) => parent === pid)
      .reduce((sum, child) => sum + child.seconds + timeOf(child.pid), 0);
  return timeOf(process.pid);
}

function readProcess(name: string): Process[] {
  if (!/^\d+$/.test(name)) return [];
  try {
    // The name of the program, in brackets, may hold anything.
    const fields = readFileSync(`/proc/${name}/stat`, 'utf8').split(') ').at(-1)?.split(' ') ?? [];
    const [user, system] = [fields[11], fields[12]].map(Number);
    const seconds = ((user ?? 0) + (system ?? 0)) / TICKS_PER_SECOND;
    return [{ pid: Number(name), parent: Number(fields[1]), seconds }];
  } catch {
    // It has just ended.
    return [];
  }
}
