/*
 * Page kinds that fade, for phones and the onboarding, with the two transitions behind them. One
 * eased value drives both the opacity and the movement, so the two can't drift apart. None of
 * these transitions looks at the covering page, so a page of these kinds stands still when another
 * lies over it.
 */
import { useTransform } from 'motion/react';
import { AnimatedBox } from '../../../platform/animation/animated_box.tsx';
import type { ReadableAnimation } from '../../../platform/animation/animation.ts';
import { type Curve, cubic, interval } from '../../../platform/animation/curves.ts';
import { curves } from '../../../platform/animation/curves.ts';
import { useCurved } from '../../../platform/animation/use_animation.ts';
import type { PageKind, TransitionProps } from '../../../platform/navigator/page.ts';
import styles from './page_kinds.module.css';

const standard = cubic(...curves.standard);
const emphasised = cubic(...curves.emphasised);
const easeOut = cubic(...curves.easeOut);

/** For choosing a profile from inside the app on a phone. */
export const profileSelectionKind: PageKind = {
  name: 'profileSelection',
  durationMs: 320,
  reverseDurationMs: 240,
  // Starting above 1 makes the page shrink into place, from 106% of its size.
  transition: ({ animation, children }) => (
    <FadeAndScale animation={animation} from={1.06} curve={emphasised} reverseCurve={standard}>
      {children}
    </FadeAndScale>
  ),
};

/**
 * Used on a phone when no picture flies over: the page grows from 98% while it fades in.
 */
export const mobileDetailsKind: PageKind = {
  name: 'mobileDetails',
  durationMs: 320,
  reverseDurationMs: 220,
  transition: ({ animation, children }) => (
    <FadeAndScale animation={animation} from={0.98} curve={standard}>
      {children}
    </FadeAndScale>
  ),
};

/** Its picture flies over from the card, so the page itself stands still. */
export const heroDetailsKind: PageKind = {
  name: 'heroDetails',
  durationMs: 360,
  reverseDurationMs: 300,
  // From 1 to 1 the scale never changes, which leaves a pure fade. It is complete at 80% of the
  // progress, 288 of 360 ms; on the way back it reaches zero at 0.18, after about 246 of 300 ms.
  transition: ({ animation, children }) => (
    <FadeAndScale
      animation={animation}
      from={1}
      curve={interval(0, 0.8, cubic(0.645, 0.045, 0.355, 1))}
      reverseCurve={interval(0.18, 1, cubic(...curves.exit))}
    >
      {children}
    </FadeAndScale>
  ),
};

/**
 * The transition is a function declaration further down, which is hoisted and so can be named here
 * already.
 */
export const onboardingKind: PageKind = {
  name: 'onboarding',
  durationMs: 350,
  reverseDurationMs: 250,
  transition: OnboardingTransition,
};

interface FadeAndScaleProps {
  readonly animation: ReadableAnimation;
  /**
   * The scale at which the page starts, and to which it returns on leaving.
   */
  readonly from: number;
  readonly curve: Curve;
  readonly reverseCurve?: Curve;
  readonly children: TransitionProps['children'];
}

function FadeAndScale({ animation, from, curve, reverseCurve, children }: FadeAndScaleProps) {
  const opacity = useCurved(animation, curve, reverseCurve);
  // Derived from the eased opacity and not from the raw animation: at an opacity of 0.5 and a
  // start of 1.06 the scale is 1.03.
  const scale = useTransform(opacity, [0, 1], [from, 1]);
  return (
    <AnimatedBox className={styles.moving} style={{ opacity, scale }}>
      {children}
    </AnimatedBox>
  );
}

function OnboardingTransition({ animation, children }: TransitionProps) {
  const opacity = useCurved(animation, easeOut);
  // Begins 4% of its own width to the right; at half opacity 2% are left.
  const x = useTransform(opacity, (value) => `${4 * (1 - value)}%`);
  return (
    <AnimatedBox className={styles.moving} style={{ opacity, x }}>
      {children}
    </AnimatedBox>
  );
}
