import { useEffect, useRef } from 'react';
import type { ReactNode } from 'react';
import { usePage } from '../../platform/navigator/use_page.ts';

interface AutoDismissOverlayProps {
  readonly delayMs: number;
  readonly children: ReactNode;
}

/** Closes the layer around it after a while, unless somebody has touched a key or the layer. */
export function AutoDismissOverlay({ delayMs, children }: AutoDismissOverlayProps) {
  const page = usePage();
  const keepOpen = useRef(() => {});
  useEffect(() => {
    const timer = setTimeout(() => {
      if (page?.isTop) page.close();
    }, delayMs);
    const stop = () => clearTimeout(timer);
    keepOpen.current = stop;
    // Before anybody takes the key. Letting go of the one that opened the layer doesn't count.
    window.addEventListener('keydown', stop, { capture: true });
    return () => {
      stop();
      window.removeEventListener('keydown', stop, { capture: true });
    };
  }, [page, delayMs]);
  return (
    <div
      style={{ display: 'contents' }}
      onPointerDownCapture={() => keepOpen.current()}
      onPointerMoveCapture={() => keepOpen.current()}
    >
      {children}
    </div>
  );
}
