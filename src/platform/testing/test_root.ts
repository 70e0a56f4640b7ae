import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach } from 'vitest';

/** An element on the page in which each test of the file draws views of its own. */
export function testRoot() {
  const host = document.createElement('div');
  let root: Root;
  beforeEach(() => {
    document.body.append(host);
    root = createRoot(host);
  });
  afterEach(() => {
    root.unmount();
    host.remove();
    host.removeAttribute('style');
  });
  return { host, render: (view: ReactNode) => flushSync(() => root.render(view)) };
}
