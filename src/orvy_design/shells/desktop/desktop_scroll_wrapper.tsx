import { type ReactNode, type UIEvent, useEffect, useRef } from 'react';
import { useIsTopPage } from '../../../platform/navigator/use_page.ts';
import { findScrollable } from '../../../tv_focus/elements/find_scrollable.ts';
import { useDesktopShell } from '../desktop_shell_scope.ts';

/** Stands around what scrolls a page, and tells the desktop's header how far. */
export function DesktopScrollWrapper({ children }: { children: ReactNode }) {
  const scrollOffset = useDesktopShell()?.scrollOffset;
  const isTop = useIsTopPage();
  const offset = useRef(0);
  // The header showed another page meanwhile.
  useEffect(() => {
    if (isTop) scrollOffset?.set(offset.current);
  }, [isTop, scrollOffset]);

  const follow = ({ target, currentTarget }: UIEvent) => {
    if (!(target instanceof Element)) return;
    const outer = findScrollable(target, 'vertical');
    // Lists within the page have a scroll of their own.
    if (outer && currentTarget.contains(outer)) return;
    offset.current = target.scrollTop;
    if (isTop) scrollOffset?.set(offset.current);
  };
  return (
    <div style={{ display: 'contents' }} onScrollCapture={follow}>
      {children}
    </div>
  );
}
