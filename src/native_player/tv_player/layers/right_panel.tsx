/*
 * Gives the panels at the right edge their common frame and motion. `showRightPanel` opens a layer
 * and passes its `close` to the caller's builder, and the value given to `close` resolves the
 * promise. The content is expected to wrap itself in `RightPanel`, which draws title, actions,
 * body and hint.
 */
import { useTransform } from 'motion/react';
import type { ReactNode } from 'react';
import { adaptDialogForSurface } from '../../../orvy_design/dialogs/show_dialog.tsx';
import { AnimatedBox } from '../../../platform/animation/animated_box.tsx';
import { cubic, curves } from '../../../platform/animation/curves.ts';
import { useCurved } from '../../../platform/animation/use_animation.ts';
import type { PageKind, TransitionProps } from '../../../platform/navigator/page.ts';
import type { Layers } from '../../../platform/navigator/router.ts';
import styles from './right_panel.module.css';

/**
 * `SlideIn` can be named before its declaration because functions are hoisted. It reads `standard`
 * only when it renders, by which time that constant is set.
 */
const rightPanelKind: PageKind = { name: 'rightPanel', durationMs: 200, transition: SlideIn };

/** Slides a panel in from the right, with the picture beside it. Ends when it is closed. */
export function showRightPanel<T = void>(
  layers: Layers,
  build: (close: (value?: T) => void) => ReactNode,
): Promise<T | undefined> {
  // Stretched over the full height and placed at the end of the row, which leaves the picture
  // visible beside it.
  return layers.showLayer<T>((close) => adaptDialogForSurface(build(close)), {
    kind: rightPanelKind,
    placeItems: 'stretch end',
  });
}

interface RightPanelProps {
  readonly title: string;
  /** Beside the title. */
  readonly actions?: ReactNode;
  /** Which keys do what. */
  readonly hint?: string;
  readonly children: ReactNode;
}

export function RightPanel({ title, actions, hint, children }: RightPanelProps) {
  return (
    <section role="dialog" aria-modal aria-label={title} className={styles.panel}>
      <header className={styles.header}>
        <h2 className={styles.title}>{title}</h2>
        {actions}
      </header>
      <div className={styles.body}>{children}</div>
      {hint && <p className={styles.hint}>{hint}</p>}
    </section>
  );
}

const standard = cubic(...curves.standard);

function SlideIn({ animation, children }: TransitionProps) {
  const progress = useCurved(animation, standard);
  // The percentage refers to the box's own width, so the panel needs no measuring. At progress 0
  // it stands 100% to the right, at 0.25 still 75%, and at 1 it is in place.
  const x = useTransform(progress, (value) => `${100 * (1 - value)}%`);
  return (
    <AnimatedBox className={styles.side} style={{ x }}>
      {children}
    </AnimatedBox>
  );
}
