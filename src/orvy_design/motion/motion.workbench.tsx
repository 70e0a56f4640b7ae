/*
 * Shows two page transitions side by side on the workbench, each driven by a button. One
 * controller stands for the page's own entrance and reaches the parts through
 * `RevealAnimationScope`; the other stands for a page on top and is handed to
 * `PageBelowTransition`. Both act on the same cards, so they can also be watched while they
 * overlap.
 */
import type { ReactNode } from 'react';
import type { AnimationController } from '../../platform/animation/animation_controller.ts';
import { useAnimationController } from '../../platform/animation/use_animation.ts';
import { Column, Row } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { FilledButton } from '../controls/button.tsx';
import { PageBelowTransition } from './page_below_transition.tsx';
import { StaggeredEntrance } from './staggered_entrance.tsx';
import { RevealAnimationScope } from './staggered_reveal.tsx';

/**
 * Each part starts 0.1 later and takes 0.5 of the entrance, so part 5 runs from 0.5 to 1: the last
 * one that still gets its full length.
 */
const NUMBERS = [0, 1, 2, 3, 4, 5];

export const items: readonly WorkbenchItem[] = [
  { name: 'Page transitions', render: () => <Transitions /> },
];

function Transitions() {
  // Begins at 1, the end of the entrance, so that the parts are visible before a button is
  // pressed.
  const entrance = useAnimationController({ durationMs: 560 }, 1);
  // Begins uncovered. The page below has sunk away by 0.35 of this way, and on the way back it
  // returns from 0.6 down to 0.
  const covering = useAnimationController({ durationMs: 600, reverseDurationMs: 380 });
  return (
    <Column>
      <Row>
        <FilledButton onPressed={() => turn(entrance)}>Enter or leave</FilledButton>
        <FilledButton onPressed={() => turn(covering)}>Cover or uncover</FilledButton>
      </Row>
      <RevealAnimationScope value={entrance}>
        <PageBelowTransition covering={covering}>
          {NUMBERS.map((number) => (
            <StaggeredEntrance key={number} index={number}>
              <Card>Part {number}</Card>
            </StaggeredEntrance>
          ))}
        </PageBelowTransition>
      </RevealAnimationScope>
    </Column>
  );
}

function turn(animation: AnimationController): void {
  // Only a finished animation turns back. One that is still running, in either direction, is sent
  // forward, so a press halfway through leaving brings the parts in again.
  if (animation.status === 'completed') animation.reverse();
  else animation.forward();
}

function Card({ children }: { children: ReactNode }) {
  return (
    <div style={{ padding: 24, borderRadius: 14, background: 'var(--surface-container)' }}>
      {children}
    </div>
  );
}
