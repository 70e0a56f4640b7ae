import type { PreferenceValue } from '../../src/platform/host/preferences.ts';

/** New values by key; without a value the key goes. */
type PreferenceChanges = ReadonlyMap<string, PreferenceValue | undefined>;

interface PreferenceState {
  readonly values: Map<string, PreferenceValue>;
  readonly lineCount: number;
  /** How many bytes are whole lines; what follows is a write that a crash broke off. */
  readonly wholeBytes: number;
  readonly damaged: boolean;
}

/** One line a change: `["key",value]`, or `["key"]` for a removed one. */
export function formatLines(changes: PreferenceChanges): string {
  let lines = '';
  for (const [key, value] of changes) {
    lines += `${JSON.stringify(value === undefined ? [key] : [key, value])}\n`;
  }
  return lines;
}

/** Reads all that can be read; the last line of a key counts, and else what was known before. */
export function readLines(
  content: Buffer,
  known?: ReadonlyMap<string, PreferenceValue>,
): PreferenceState {
  const wholeBytes = content.lastIndexOf('\n') + 1;
  const values = new Map(known);
  let damaged = !isBrokenOff(content.toString('utf8', wholeBytes));

  const lines = content.toString('utf8', 0, wholeBytes).split('\n');
  for (const line of lines.slice(0, -1)) {
    const change = readLine(line);
    if (!change) damaged = true;
    else if (change.value === undefined) values.delete(change.key);
    else values.set(change.key, change.value);
  }
  return { values, lineCount: lines.length - 1, wholeBytes, damaged };
}

export function isPreferenceValue(value: unknown): value is PreferenceValue {
  return typeof value === 'string' || typeof value === 'boolean' || Number.isSafeInteger(value);
}

function readLine(line: string): { key: string; value?: PreferenceValue } | undefined {
  let entry: unknown;
  try {
    entry = JSON.parse(line);
  } catch {
    return undefined;
  }
  if (!Array.isArray(entry)) return undefined;
  const [key, value] = entry as readonly unknown[];
  if (typeof key !== 'string') return undefined;
  if (entry.length === 1) return { key };
  return isPreferenceValue(value) ? { key, value } : undefined;
}

/** Anything else at the end is no line of ours. */
function isBrokenOff(end: string): boolean {
  return end.startsWith('["') || '["'.startsWith(end);
}
