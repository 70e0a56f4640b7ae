/*
 * Gives tests a real router with empty pages, enough to see where an opener leads.
 */
import { MountedPage } from '../../../platform/navigator/mounted_page.ts';
import { instantKind } from '../../../platform/navigator/page.ts';
import { Router } from '../../../platform/navigator/router.ts';

/** A home page, and the pages that can be opened from it. */
export function openTestHome(): { readonly router: Router; readonly home: MountedPage } {
  const page = () => ({ kind: instantKind, content: null });
  const routes = ['/home', '/details/:id', '/series/:id', '/player'].map((path) => ({
    path,
    page,
  }));
  const router = new Router({ routes, initialLocation: '/home', errorPage: page });
  // The initial location gives the router its first entry, which home stands for; once another
  // page lies above it, the openers ignore further presses.
  return { router, home: new MountedPage(router, undefined, router.entries[0]!, true) };
}
