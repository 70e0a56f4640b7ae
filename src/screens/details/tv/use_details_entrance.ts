import { useEffect, useLayoutEffect, useRef } from 'react';
import { motionAwareDuration } from '../../../orvy_design/motion/motion_aware_duration.ts';
import type { AnimationController } from '../../../platform/animation/animation_controller.ts';
import { useAnimationController } from '../../../platform/animation/use_animation.ts';
import { usePageAnimation } from '../../../platform/navigator/use_page.ts';

const REVEAL_MS = 700;
const FADE_MS = 160;
const LEAVING_MS = 140;
/** How far the page must have come before its parts appear. */
const SETTLED = 0.36;

interface DetailsEntrance {
  /** What the parts of the page follow. */
  readonly reveal: AnimationController;
  /** For what stands there meanwhile. */
  readonly fade: AnimationController;
}

/** Lets the content in once its page is on the way, anew when the title comes late, and out before the page. */
export function useDetailsEntrance(isReady: boolean): DetailsEntrance {
  const page = usePageAnimation();
  const reveal = useEntrance(REVEAL_MS);
  const fade = useEntrance(FADE_MS);
  const phase = useRef<'waiting' | 'shown' | 'leaving'>('waiting');

  useEffect(() => {
    const start = () => {
      const isSettled =
        page.status === 'completed' || (page.status === 'forward' && page.value.get() >= SETTLED);
      if (phase.current !== 'waiting' || !isSettled) return;
      phase.current = 'shown';
      reveal.forward();
      fade.forward();
    };
    const leave = () => {
      if (page.status !== 'reverse' || phase.current === 'leaving') return;
      phase.current = 'leaving';
      reveal.reverse();
      fade.reverse();
    };
    start();
    const stops = [page.value.on('change', start), page.listenToStatus(start)];
    stops.push(page.listenToStatus(leave));
    return () => {
      for (const stop of stops) stop();
    };
  }, [page, reveal, fade]);

  const wasReady = useRef(isReady);
  // Before the first picture of what has come.
  useLayoutEffect(() => {
    if (isReady && !wasReady.current && phase.current === 'shown') {
      reveal.jumpTo(0);
      reveal.forward();
    }
    wasReady.current = isReady;
  }, [isReady, reveal]);
  return { reveal, fade };
}

function useEntrance(durationMs: number): AnimationController {
  return useAnimationController({
    durationMs: motionAwareDuration(durationMs),
    reverseDurationMs: motionAwareDuration(LEAVING_MS),
  });
}
