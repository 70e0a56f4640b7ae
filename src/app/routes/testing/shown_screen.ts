/*
 * Tells which screens a router has open without rendering them, by walking the element trees of
 * its page entries. Shells are flattened into the pages they hold, and each page's content is
 * searched for a component exported by screens.tsx.
 */
import { Children, isValidElement, type ReactNode } from 'react';
import type { Entries, PageEntry } from '../../../platform/navigator/entries.ts';
import type { PageKind } from '../../../platform/navigator/page.ts';
import type { Router } from '../../../platform/navigator/router.ts';
import * as screens from '../screens.tsx';

/**
 * Keyed by the component itself, so a screen is recognised by identity, whatever its function is
 * called.
 */
const names = new Map<unknown, string>(
  Object.entries(screens).map(([name, screen]) => [screen, name]),
);

interface ShownScreen {
  readonly name: string;
  readonly path: string;
  readonly kind: PageKind;
  readonly props: Readonly<Record<string, unknown>>;
}

/** The screens that a router has open, from the bottom up. */
export function shownScreens(router: Router): readonly ShownScreen[] {
  return pagesOf(router.entries).map(({ state, page }) => {
    const { name = 'none', props = {} } = findScreen(page.content) ?? {};
    return { path: state.path, kind: page.kind, name, props };
  });
}

function pagesOf(entries: Entries): readonly PageEntry[] {
  return entries.flatMap((entry) => {
    if (entry.type === 'shell') return pagesOf(entry.entries);
    return entry.type === 'page' ? [entry] : [];
  });
}

/** Looks through whatever lies around the screen. */
function findScreen(content: ReactNode): Pick<ShownScreen, 'name' | 'props'> | undefined {
  // Depth first, and only through children: a screen handed over in another prop, or made inside a
  // component's render, isn't found and shows up as 'none'.
  for (const child of Children.toArray(content)) {
    if (!isValidElement<{ readonly children?: ReactNode }>(child)) continue;
    const name = names.get(child.type);
    if (name !== undefined) return { name, props: { ...child.props } };
    const inside = findScreen(child.props.children);
    if (inside) return inside;
  }
  return undefined;
}
