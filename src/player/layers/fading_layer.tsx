import { type ReactNode, useLayoutEffect } from 'react';
import { AnimatedBox } from '../../platform/animation/animated_box.tsx';
import {
  useAnimationController,
  useAnimationStatus,
} from '../../platform/animation/use_animation.ts';
import styles from './layers.module.css';

const FADE_IN_MS = 180;
const FADE_OUT_MS = 240;

interface FadingLayerProps {
  readonly isShown: boolean;
  /** Can't be used, though it is shown. */
  readonly isInert?: boolean;
  readonly fadeOutMs?: number;
  readonly testId: string;
  readonly children: ReactNode;
}

/** A layer that fades in and out. While it is hidden, it isn't there and costs nothing. */
export function FadingLayer(props: FadingLayerProps) {
  const { isShown, isInert = false, fadeOutMs = FADE_OUT_MS, testId, children } = props;
  const fade = useAnimationController({ durationMs: FADE_IN_MS, reverseDurationMs: fadeOutMs });
  const status = useAnimationStatus(fade);
  useLayoutEffect(() => {
    if (isShown) fade.forward();
    else fade.reverse();
  }, [fade, isShown]);
  if (!isShown && status === 'dismissed') return null;
  return (
    <AnimatedBox
      className={`${styles.layer} ${styles.through}`}
      data-testid={testId}
      inert={isInert || !isShown}
      style={{ opacity: fade.value }}
    >
      {children}
    </AnimatedBox>
  );
}
