/*
 * Adds up the resident memory of a process and its descendants from one listing by ps.
 */
import { execFileSync } from 'node:child_process';

/** Kilobytes of a process and all that it started. */
export function usedMemory(processId: number): number {
  // The equals signs drop the header line, so each row holds numbers only.
  const table = execFileSync('ps', ['-A', '-o', 'pid=,ppid=,rss='], { encoding: 'utf8' });
  const rows = table.trim().split('\n');
  const processes = rows.map((row) => {
    const [pid = 0, parent = 0, size = 0] = row.trim().split(/\s+/).map(Number);
    return { pid, parent, size };
  });
  // A process that is not listed counts as 0.
  const sizeOf = (pid: number): number =>
    processes
      .filter(({ parent }) => parent === pid)
      .reduce(
        (sum, child) => sum + sizeOf(child.pid),
        processes.find((own) => own.pid === pid)?.size ?? 0,
      );
  return sizeOf(processId);
}
