import type { Entries, Entry, ShellEntry } from './entries.ts';
import type { RouterState } from './route.ts';

/**
 * Takes over the new stack, but keeps every entry that stays the same, and the layers over it.
 * Returns the old stack itself when nothing changed.
 */
export function goTo(old: Entries, next: Entries): Entries {
  const result = next.flatMap((entry): Entries => {
    const index = old.findIndex((one) => one.key === entry.key && one.type === entry.type);
    const known = old[index];
    return known ? [keep(known, entry), ...layersOver(old, index)] : [entry];
  });
  return isSame(old, result) ? old : result;
}

/** Puts the topmost page of `next` on top: inside the shell that is open, when it belongs there. */
export function pushOnto(old: Entries, next: Entries, newKey: string): Entries {
  const added = next.at(-1);
  if (!added || added.type === 'layer') return old;
  if (added.type === 'page') return [...old, added.withKey(newKey)];
  const open = old.findLast((entry) => entry.type !== 'layer');
  if (open?.type === 'shell' && open.route === added.route) {
    return change(old, open.key, (entries) => pushOnto(entries, added.entries, newKey));
  }
  return [
    ...old,
    { ...added, key: `shell ${newKey}`, entries: pushOnto([], added.entries, newKey) },
  ];
}

export function addEntry(old: Entries, shellKey: string | undefined, entry: Entry): Entries {
  return change(old, shellKey, (entries) => [...entries, entry]);
}

/** Removes an entry with the layers over it, and a shell that is left without pages. */
export function removeEntry(old: Entries, key: string): Entries {
  const index = old.findIndex((entry) => entry.key === key);
  if (index >= 0) {
    const layers = old[index]?.type === 'layer' ? [] : layersOver(old, index);
    return old.toSpliced(index, 1 + layers.length);
  }
  const result = old.flatMap((entry): Entries => {
    if (entry.type !== 'shell') return [entry];
    const entries = removeEntry(entry.entries, key);
    if (entries === entry.entries) return [entry];
    return entries.length > 0 ? [{ ...entry, entries }] : [];
  });
  return isSame(old, result) ? old : result;
}

/** The key of what Back removes: the top of the innermost stack that holds more than one. */
export function keyToPop(entries: Entries): string | undefined {
  const top = entries.at(-1);
  const inner = top?.type === 'shell' ? keyToPop(top.entries) : undefined;
  return inner ?? (entries.length > 1 ? top?.key : undefined);
}

function change(
  old: Entries,
  shellKey: string | undefined,
  update: (entries: Entries) => Entries,
): Entries {
  if (shellKey === undefined) return update(old);
  return old.map((entry) => {
    if (entry.type !== 'shell') return entry;
    if (entry.key === shellKey) return { ...entry, entries: update(entry.entries) };
    return { ...entry, entries: change(entry.entries, shellKey, update) };
  });
}

function keep(known: Entry, next: Entry): Entry {
  if (known.type === 'shell' && next.type === 'shell') return keepShell(known, next);
  if (known.type === 'page' && next.type === 'page') {
    return isSameState(known.state, next.state) ? known : next;
  }
  return known;
}

function keepShell(known: ShellEntry, next: ShellEntry): ShellEntry {
  const entries = goTo(known.entries, next.entries);
  return entries === known.entries ? known : { ...known, entries };
}

function layersOver(entries: Entries, index: number): Entries {
  const above = entries.slice(index + 1);
  const end = above.findIndex((entry) => entry.type !== 'layer');
  return end < 0 ? above : above.slice(0, end);
}

function isSame(old: Entries, next: Entries): boolean {
  return old.length === next.length && old.every((entry, index) => entry === next[index]);
}

function isSameState(old: RouterState, next: RouterState): boolean {
  return old.location === next.location && old.extra === next.extra;
}
