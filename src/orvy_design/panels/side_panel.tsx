import { useTransform } from 'motion/react';
import type { ReactNode } from 'react';
import { AnimatedBox } from '../../platform/animation/animated_box.tsx';
import { cubic, curves } from '../../platform/animation/curves.ts';
import { useCurved } from '../../platform/animation/use_animation.ts';
import type { MountedPage } from '../../platform/navigator/mounted_page.ts';
import type { PageKind, TransitionProps } from '../../platform/navigator/page.ts';
import { adaptDialogForSurface } from '../dialogs/show_dialog.tsx';
import { DesktopHeaderInset } from '../shells/desktop_header_inset.tsx';
import { AutoDismissOverlay } from './auto_dismiss_overlay.tsx';
import styles from './panels.module.css';

const sidePanelKind: PageKind = { name: 'sidePanel', durationMs: 260, transition: SlideFromLeft };

interface SidePanelOptions {
  /** Closes it when nobody has touched anything for so long; never when left out. */
  readonly autoDismissMs?: number;
  /** Over the page; dark when left out. */
  readonly barrierColor?: string;
}

/** Slides a panel in from the left, over the page that asks for it. Ends when it is closed. */
export function showSidePanel<T = void>(
  { router, shellKey }: MountedPage,
  build: (close: (value?: T) => void) => ReactNode,
  { autoDismissMs, barrierColor = '#000000c7' }: SidePanelOptions = {},
): Promise<T | undefined> {
  return router.showLayer<T>(
    (close) => {
      const panel = adaptDialogForSurface(
        <DesktopHeaderInset underHeader={false}>{build(close)}</DesktopHeaderInset>,
      );
      if (autoDismissMs === undefined) return panel;
      return <AutoDismissOverlay delayMs={autoDismissMs}>{panel}</AutoDismissOverlay>;
    },
    { shellKey, kind: sidePanelKind, barrierColor, placeItems: 'stretch start' },
  );
}

const standard = cubic(...curves.standard);

function SlideFromLeft({ animation, children }: TransitionProps) {
  const progress = useCurved(animation, standard);
  const x = useTransform(progress, (value) => `${100 * (value - 1)}%`);
  return (
    <AnimatedBox className={styles.side} style={{ x }}>
      {children}
    </AnimatedBox>
  );
}
