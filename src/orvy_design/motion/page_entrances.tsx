import { type ReactNode, useContext, useEffect, useState } from 'react';
import {
  useAnimationController,
  useAnimationStatus,
} from '../../platform/animation/use_animation.ts';
import { usePageAnimation } from '../../platform/navigator/use_page.ts';
import { motionAwareDuration } from './motion_aware_duration.ts';
import { RevealAnimationScope, StaggeredReveal } from './staggered_reveal.tsx';

const PAUSE_MS = 140;
const DELAYED_MS = 900;
const ENTRANCE_MS = 560;

/** Lets the parts inside appear a moment after the page. */
export function DelayedFadeIn({ children }: { children: ReactNode }) {
  const controller = useAnimationController({ durationMs: motionAwareDuration(DELAYED_MS) });
  useEffect(() => {
    const timer = setTimeout(() => controller.forward(), motionAwareDuration(PAUSE_MS));
    return () => clearTimeout(timer);
  }, [controller]);
  return <RevealAnimationScope value={controller}>{children}</RevealAnimationScope>;
}

interface PageEntranceFadeProps {
  /** Without it all is there at once: something else leads over from the page before. */
  readonly isAnimated: boolean;
  readonly children: ReactNode;
}

/** Lets the parts inside appear once the page has come in. */
export function PageEntranceFade({ isAnimated, children }: PageEntranceFadeProps) {
  const durationMs = motionAwareDuration(ENTRANCE_MS);
  const controller = useAnimationController({ durationMs }, isAnimated ? 0 : 1);
  const hasComeIn = useAnimationStatus(usePageAnimation()) === 'completed';
  useEffect(() => {
    if (hasComeIn || !isAnimated) controller.forward();
  }, [controller, hasComeIn, isAnimated]);
  return <RevealAnimationScope value={controller}>{children}</RevealAnimationScope>;
}

/** A section below the head of a page. */
export function StaggeredBadge({ children }: { children: ReactNode }) {
  return (
    <StaggeredReveal start={0.3} length={0.62}>
      {children}
    </StaggeredReveal>
  );
}

/** Draws a large picture only when its page begins to appear: before, it would hold up the way there. */
export function BackdropMotion({ isAnimated, children }: PageEntranceFadeProps) {
  const animation = useContext(RevealAnimationScope);
  const [isShown, setIsShown] = useState(!isAnimated || !animation);
  useEffect(() => {
    if (!animation || isShown) return undefined;
    const show = () => setIsShown(animation.status !== 'dismissed');
    show();
    return animation.listenToStatus(show);
  }, [animation, isShown]);
  return isShown && children;
}
