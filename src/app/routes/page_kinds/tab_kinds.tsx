/*
 * Describes how the root pages of the shell's tabs replace each other on each surface. TV and
 * desktop tabs switch without a duration of their own and react only to what covers them. On a
 * phone the old tab fades out before the new one fades in, which takes two curves that meet at the
 * same point of the progress.
 */
import { useTransform } from 'motion/react';
import type { AppSurface } from '../../../core/environment/app_surface.ts';
import { motionAwareDuration } from '../../../orvy_design/motion/motion_aware_duration.ts';
import { PageBelowTransition } from '../../../orvy_design/motion/page_below_transition.tsx';
import { AnimatedBox } from '../../../platform/animation/animated_box.tsx';
import { curves } from '../../../platform/animation/curves.ts';
import { cubic, interval } from '../../../platform/animation/curves.ts';
import { useCurved } from '../../../platform/animation/use_animation.ts';
import type { PageKind, TransitionProps } from '../../../platform/navigator/page.ts';
import { DesktopCoveredTransition } from './desktop_covered_transition.tsx';
import { isTvDetails } from './details_kinds.tsx';
import styles from './page_kinds.module.css';

/**
 * The new tab stays invisible for the first 35%, which is 84 of 240 ms.
 */
const arrives = interval(0.35, 1, cubic(...curves.emphasised));
/**
 * The old tab is gone at 35%, just when the new one begins, so the two don't shine through each
 * other.
 */
const leaves = interval(0, 0.35, cubic(...curves.standard));

/**
 * With a duration of 0 the tab is there at once; its transition serves only the moment when a
 * title's page opens above it.
 */
const tvTabKind: PageKind = {
  name: 'tvTab',
  durationMs: 0,
  transition: ({ covering, children }) => (
    <PageBelowTransition covering={covering}>{children}</PageBelowTransition>
  ),
  movesUnder: isTvDetails,
};

const desktopTabKind: PageKind = {
  name: 'desktopTab',
  durationMs: 0,
  transition: ({ covering, children }) => (
    <DesktopCoveredTransition covering={covering}>{children}</DesktopCoveredTransition>
  ),
};

/** How the roots of the shell's tabs take turns. */
export function tabKindFor(surface: AppSurface): PageKind {
  if (surface === 'tv') return tvTabKind;
  if (surface === 'desktop') return desktopTabKind;
  return {
    name: 'mobileTab',
    durationMs: motionAwareDuration(240),
    transition: MobileTabTransition,
    // A phone's tab gives way to another tab only; under other pages it stays as it is.
    movesUnder: ({ name }) => name === 'mobileTab',
  };
}

function MobileTabTransition({ animation, covering, children }: TransitionProps) {
  const presence = useCurved(animation, arrives);
  const absence = useCurved(covering, leaves);
  // The product lets a tab be covered while it is still arriving: half there and half gone gives
  // 0.25, with no jump.
  const opacity = useTransform([presence, absence], ([here = 0, gone = 0]: number[]) => {
    return here * (1 - gone);
  });
  // Only the arrival scales; a tab that leaves just fades.
  const scale = useTransform(presence, [0, 1], [0.97, 1]);
  return (
    <AnimatedBox className={styles.moving} style={{ opacity, scale }}>
      {children}
    </AnimatedBox>
  );
}
