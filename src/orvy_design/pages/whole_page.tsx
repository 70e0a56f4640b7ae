import type { ReactNode } from 'react';
import { AnimatedBox } from '../../platform/animation/animated_box.tsx';
import type { PageKind } from '../../platform/navigator/page.ts';
import type { Router } from '../../platform/navigator/router.ts';
import { adaptDialogForSurface } from '../dialogs/show_dialog.tsx';
import styles from './whole_page.module.css';

const wholePageKind: PageKind = {
  name: 'wholePage',
  durationMs: 220,
  isOpaque: true,
  transition: ({ animation, children }) => (
    <AnimatedBox className={styles.page} style={{ opacity: animation.value }}>
      {children}
    </AnimatedBox>
  ),
};

/** Shows a page without an address of its own over the one that asks for it. Ends when it is closed. */
export function showWholePage<T = void>(
  router: Router,
  build: (close: (value?: T) => void) => ReactNode,
): Promise<T | undefined> {
  return router.showLayer<T>((close) => adaptDialogForSurface(build(close)), {
    kind: wholePageKind,
    placeItems: 'stretch',
  });
}
