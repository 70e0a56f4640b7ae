import { parseLocation } from './location.ts';
import type { Router } from './router.ts';

export const TAB_ROOTS: readonly string[] = ['/home', '/search', '/live', '/settings'];

/** Tabs take the place of what is open; everything else goes on top of it. */
export function goOrPushLocation(router: Router, location: string, extra?: unknown): void {
  if (TAB_ROOTS.includes(parseLocation(location).path)) router.go(location, extra);
  else void router.push(location, extra);
}
