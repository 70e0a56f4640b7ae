import type { ReactNode } from 'react';
import { addEntry, goTo, keyToPop, pushOnto, removeEntry } from './change_entries.ts';
import { allKeys, findShell, PageEntry, topKeys, topState } from './entries.ts';
import type { Entries } from './entries.ts';
import type { LayerOptions } from './layer.ts';
import { parseLocation } from './location.ts';
import type { ParsedLocation } from './location.ts';
import { matchLocation } from './match_location.ts';
import { instantKind } from './page.ts';
import type { PageRoute, Route, RouterState } from './route.ts';

const MAX_REDIRECTS = 5;
/** No route has it. */
const UNKNOWN_PATTERN = '/*';

let routerCount = 0;

export interface Navigation {
  readonly action: 'go' | 'push' | 'replace' | 'pop';
  readonly from: RouterState;
  readonly to: RouterState;
}

export interface RouterOptions {
  readonly routes: readonly Route[];
  readonly initialLocation?: string;
  /** Asked about every location before the routes are; none lets it pass. */
  readonly redirect?: (location: ParsedLocation) => string | undefined;
  /** Shown for a location that no route knows. */
  readonly errorPage: PageRoute['page'];
  readonly observers?: readonly ((navigation: Navigation) => void)[];
}

/** Stacks of pages in memory, and the ways to change them. */
export class Router {
  readonly id = ++routerCount;
  entries: Entries;
  /** The topmost page's. */
  state: RouterState;
  private readonly listeners = new Set<() => void>();
  private readonly waiting = new Map<string, (result: unknown) => void>();
  private keyCount = 0;

  constructor(private readonly options: RouterOptions) {
    this.entries = this.resolve(options.initialLocation ?? '/', undefined);
    this.state = stateOf(this.entries);
  }

  /** Replaces what is shown by what the location stands for. */
  go(location: string, extra?: unknown): void {
    this.change('go', goTo(this.entries, this.resolve(location, extra)));
  }

  /** Puts a page on top. Ends when it is gone, with the result it was popped with. */
  push(location: string, extra?: unknown): Promise<unknown> {
    const key = this.newKey();
    return this.open(key, () =>
      this.change('push', pushOnto(this.entries, this.resolve(location, extra), key)),
    );
  }

  /** Puts a page in the place of the topmost one. */
  replace(location: string, extra?: unknown): Promise<unknown> {
    const replaced = this.state.pageKey;
    const key = this.newKey();
    return this.open(key, () => {
      const pushed = pushOnto(this.entries, this.resolve(location, extra), key);
      this.change('replace', removeEntry(pushed, replaced));
    });
  }

  canPop(): boolean {
    return keyToPop(this.entries) !== undefined;
  }

  /** Closes what lies on top; false when there is nothing below it to come back to. */
  pop(result?: unknown): boolean {
    const key = keyToPop(this.entries);
    if (key === undefined) return false;
    this.close(key, result);
    return true;
  }

  /** Closes one page or layer, wherever it lies; nothing when it is gone already. */
  close(key: string, result?: unknown): void {
    const left = removeEntry(this.entries, key);
    if (left.length === 0) return;
    const end = this.waiting.get(key);
    this.waiting.delete(key);
    this.change('pop', left);
    end?.(result);
  }

  /** Shows a layer until it is closed, with a value or with none. */
  showLayer<T = void>(
    build: (close: (value?: T) => void) => ReactNode,
    { shellKey, ...options }: LayerOptions = {},
  ): Promise<T | undefined> {
    const key = this.newKey();
    return new Promise((resolve) => {
      let value: T | undefined;
      const close = (chosen?: T) => {
        value = chosen;
        this.close(key);
      };
      this.waiting.set(key, () => resolve(value));
      const layer = {
        kind: instantKind,
        isDismissible: true,
        placeItems: 'center',
        ...options,
        content: build(close),
      };
      this.change('push', addEntry(this.entries, shellKey, { type: 'layer', key, layer }));
    });
  }

  /** The stack of one shell, or the lowest one. */
  entriesOf(shellKey: string | undefined): Entries | undefined {
    return shellKey === undefined ? this.entries : findShell(this.entries, shellKey)?.entries;
  }

  /** Whether nothing lies over this page or layer. */
  isTop(key: string): boolean {
    return topKeys(this.entries).includes(key);
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Ends everything that waits for a page to be popped. */
  dispose(): void {
    this.settle([]);
    this.listeners.clear();
  }

  private open(key: string, show: () => void): Promise<unknown> {
    return new Promise((resolve) => {
      this.waiting.set(key, resolve);
      show();
    });
  }

  private change(action: Navigation['action'], entries: Entries): void {
    if (entries === this.entries) return;
    const from = this.state;
    const to = stateOf(entries);
    this.entries = entries;
    this.state = to;
    for (const listener of this.listeners) listener();
    if (from !== to) {
      for (const observe of this.options.observers ?? []) observe({ action, from, to });
    }
    this.settle(allKeys(this.entries));
  }

  private settle(shown: readonly string[]): void {
    for (const [key, end] of this.waiting) {
      if (shown.includes(key)) continue;
      this.waiting.delete(key);
      end(undefined);
    }
  }

  private resolve(text: string, extra: unknown): Entries {
    let location = parseLocation(text);
    for (let redirects = 0; redirects <= MAX_REDIRECTS; redirects++) {
      const elsewhere = this.options.redirect?.(location);
      const match =
        elsewhere === undefined
          ? matchLocation(this.options.routes, location, extra)
          : { redirect: elsewhere };
      if (!match) break;
      if ('entries' in match) return match.entries;
      location = parseLocation(match.redirect);
    }
    return [this.errorEntry(location, extra)];
  }

  private errorEntry({ location, path, query }: ParsedLocation, extra: unknown): PageEntry {
    const known = { location, path, query, extra, pathParameters: {} };
    const state = { ...known, pattern: UNKNOWN_PATTERN, pageKey: `error ${path}` };
    return new PageEntry(state, this.options.errorPage);
  }

  private newKey(): string {
    return `pushed ${++this.keyCount}`;
  }
}

/** All that dialogs, sheets and menus need of a router. */
export type Layers = Pick<Router, 'showLayer'>;

function stateOf(entries: Entries): RouterState {
  const state = topState(entries);
  if (!state) throw new Error('A router shows at least one page');
  return state;
}
