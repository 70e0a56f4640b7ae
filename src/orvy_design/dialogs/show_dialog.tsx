import type { ReactNode } from 'react';
import { AnimatedBox } from '../../platform/animation/animated_box.tsx';
import type { PageKind } from '../../platform/navigator/page.ts';
import type { Layers } from '../../platform/navigator/router.ts';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { ConfirmDialog, type ConfirmDialogProps } from './confirm_dialog.tsx';
import styles from './dialogs.module.css';
import { TvDialogFrame } from './tv_dialog_frame.tsx';

const dialogKind: PageKind = {
  name: 'dialog',
  durationMs: 150,
  transition: ({ animation, children }) => (
    <AnimatedBox className={styles.fading} style={{ opacity: animation.value }}>
      {children}
    </AnimatedBox>
  ),
};

/** Shows a dialog over everything. Ends when it is gone, with the value it was closed with. */
export function showDialog<T = void>(
  layers: Layers,
  build: (close: (value?: T) => void) => ReactNode,
): Promise<T | undefined> {
  return layers.showLayer<T>((close) => adaptDialogForSurface(build(close)), {
    kind: dialogKind,
    barrierColor: '#0000008a',
  });
}

/** Whether people confirmed; closing the dialog in any other way is a no. */
export async function askToConfirm(
  layers: Layers,
  question: Omit<ConfirmDialogProps, 'onConfirm' | 'onCancel' | 'isBusy'>,
): Promise<boolean> {
  const answer = await showDialog<boolean>(layers, (close) => (
    <ConfirmDialog {...question} onConfirm={() => close(true)} onCancel={() => close(false)} />
  ));
  return answer === true;
}

/** For what else lies over pages, such as a sheet: a remote needs a frame around it. */
export function adaptDialogForSurface(dialog: ReactNode): ReactNode {
  return <SurfaceFrame>{dialog}</SurfaceFrame>;
}

function SurfaceFrame({ children }: { children: ReactNode }) {
  return useIsTvLayout() ? <TvDialogFrame>{children}</TvDialogFrame> : children;
}
