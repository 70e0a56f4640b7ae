import { type ReactNode, useContext } from 'react';
import { Reveal, RevealAnimationScope } from './staggered_reveal.tsx';

const SLIDE = 18;

interface StaggeredEntranceProps {
  /** Position in the list: later ones come later. */
  readonly index: number;
  /** Whether it rises while it appears. */
  readonly slides?: boolean;
  readonly children: ReactNode;
}

/** Follows the entrance of the page there and back. */
export function StaggeredEntrance({ index, slides = true, children }: StaggeredEntranceProps) {
  const animation = useContext(RevealAnimationScope);
  if (!animation) return children;
  return (
    <Reveal animation={animation} start={0.1 * index} length={0.5} slide={slides ? SLIDE : 0}>
      {children}
    </Reveal>
  );
}
