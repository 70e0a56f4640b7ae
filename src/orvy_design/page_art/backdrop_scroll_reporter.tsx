import type { ReactNode, UIEvent } from 'react';
import { usePage } from '../../platform/navigator/use_page.ts';
import { useBackdropArtRegistry } from './page_art_scopes.ts';

interface BackdropScrollReporterProps {
  /** Under whom the page's art is registered. */
  readonly owner: object;
  /** The element that scrolls. */
  readonly children: ReactNode;
}

/** Has a page's art scroll along with the page. */
export function BackdropScrollReporter({ owner, children }: BackdropScrollReporterProps) {
  const registry = useBackdropArtRegistry();
  const page = usePage();
  const report = ({ target, currentTarget }: UIEvent) => {
    const scroller = currentTarget.firstElementChild;
    if (!scroller || target !== scroller || page?.isTop === false) return;
    registry?.setScrollOffset(owner, scroller.scrollTop);
  };
  return (
    <div style={{ display: 'contents' }} onScrollCapture={report}>
      {children}
    </div>
  );
}
