/*
 * Shows content in a sheet that rises from the bottom edge, as a layer with a page kind of its
 * own. `showBottomSheet` hands the same `close` to the content and to the pullable wrapper, so
 * either can end the promise, while the kind's transition turns the layer's animation into the
 * slide.
 */
import { useTransform } from 'motion/react';
import type { ReactNode } from 'react';
import { AnimatedBox } from '../../platform/animation/animated_box.tsx';
import { cubic, curves } from '../../platform/animation/curves.ts';
import { useCurved } from '../../platform/animation/use_animation.ts';
import type { PageKind, TransitionProps } from '../../platform/navigator/page.ts';
import type { Layers } from '../../platform/navigator/router.ts';
import { adaptDialogForSurface } from '../dialogs/show_dialog.tsx';
import { colors } from '../theme/colors.ts';
import styles from './panels.module.css';
import { PullableSheet } from './pullable_sheet.tsx';

/** Slides up from below. */
export const bottomSheetKind: PageKind = {
  name: 'bottomSheet',
  durationMs: 240,
  transition: SlideFromBelow,
};

/** Slides a sheet up over everything. Ends when it is closed, with a value or with none. */
export function showBottomSheet<T = void>(
  layers: Layers,
  build: (close: (value?: T) => void) => ReactNode,
): Promise<T | undefined> {
  return layers.showLayer<T>(
    (close) =>
      adaptDialogForSurface(
        <PullableSheet onClose={close}>
          <div className={styles.sheet}>{build(close)}</div>
        </PullableSheet>,
      ),
    { kind: bottomSheetKind, barrierColor: colors.sheetBarrier, placeItems: 'end center' },
  );
}

/**
 * Made once for the module, so `useCurved` gets the same function at every render.
 */
const standard = cubic(...curves.standard);

function SlideFromBelow({ animation, children }: TransitionProps) {
  const progress = useCurved(animation, standard);
  // The way still to go, as a share of the frame's own height: 100% at 0, 25% at 0.75 and 0% at 1.
  const y = useTransform(progress, (value) => `${100 * (1 - value)}%`);
  return (
    <AnimatedBox className={styles.sheetFrame} style={{ y }}>
      {children}
    </AnimatedBox>
  );
}
