/*
 * Puts its children on both the start page and the error page of a small router, so whatever path
 * an example pushes leads to them.
 */
import { useState, type ReactNode } from 'react';
import { NavigatorView } from '../platform/navigator/navigator_view.tsx';
import { instantKind } from '../platform/navigator/page.ts';
import { Router } from '../platform/navigator/router.ts';

/** A page around what opens dialogs or other pages. */
export function InRouter({ children }: { children: ReactNode }) {
  const page = () => ({ kind: instantKind, content: children });
  // Held in state, so that a new render keeps the open pages.
  const [router] = useState(() => new Router({ routes: [{ path: '/', page }], errorPage: page }));
  return <NavigatorView router={router} />;
}
