/*
 * Chooses how a title's page opens on each surface and holds the desktop's transition. Phones take
 * a ready kind from the fades, desktops combine an entrance with the step back under a covering
 * page, and on a TV the wrapper handles only the covering. The TV kind's name is also what the
 * pages below look for when they decide whether to move.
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
import { heroDetailsKind, mobileDetailsKind } from './fade_kinds.tsx';
import styles from './page_kinds.module.css';

const TV_DETAILS = 'tvDetails';

/**
 * The fade in uses the first 62% of the progress, about 285 of 460 ms, while the scale goes on
 * settling to the end.
 */
const appears = interval(0, 0.62, cubic(...curves.easeOut));
/**
 * On the way back the progress falls from 1 to 0, so the page is already invisible at 0.25, with a
 * quarter of the time left.
 */
const disappears = interval(0.25, 1, cubic(...curves.easeIn));
const settles = cubic(...curves.emphasised);
const lifts = cubic(...curves.exit);

/** How the page of a film or series opens; with a hero its picture flies over from the card. */
export function detailsKindFor(surface: AppSurface, hasHero: boolean): PageKind {
  // The hero makes a difference on phones only; the other surfaces ignore it.
  if (surface === 'mobile') return hasHero ? heroDetailsKind : mobileDetailsKind;
  if (surface === 'desktop') {
    return {
      name: 'desktopDetails',
      durationMs: motionAwareDuration(460),
      reverseDurationMs: motionAwareDuration(300),
      transition: DesktopDetailsTransition,
    };
  }
  // The screen moves its own parts by the page's animation.
  return {
    name: TV_DETAILS,
    durationMs: motionAwareDuration(600),
    reverseDurationMs: motionAwareDuration(380),
    // The page's own animation is left out here on purpose, as the screen uses it itself.
    transition: ({ covering, children }) => (
      <PageBelowTransition covering={covering}>{children}</PageBelowTransition>
    ),
    movesUnder: isTvDetails,
    onlyMarksBelow: true,
  };
}

/** Only title details on a TV make the page below move. */
export function isTvDetails({ name }: PageKind): boolean {
  // Compared by name, because `detailsKindFor` builds a new object at each call and identity would
  // not match.
  return name === TV_DETAILS;
}

function DesktopDetailsTransition({ animation, covering, children }: TransitionProps) {
  const opacity = useCurved(animation, appears, disappears);
  // Arrives 3.5% too large and settles to its size. The wrapper around it has a scale of its own,
  // so entering and being covered can overlap without overwriting each other.
  const scale = useTransform(useCurved(animation, settles, lifts), [0, 1], [1.035, 1]);
  return (
    <DesktopCoveredTransition covering={covering}>
      <AnimatedBox className={styles.moving} style={{ opacity, scale }}>
        {children}
      </AnimatedBox>
    </DesktopCoveredTransition>
  );
}
