/*
 * Lists specimens of design components for the workbench: loaders, buttons, page transitions, a
 * page backdrop and a loading skeleton. Each entry pairs a name with a render function, so nothing
 * is built until that function is called. Most entries are static and give their buttons an empty
 * handler. The transitions entry renders a component of its own, whose two animation controllers
 * are driven by buttons and passed down to the animated parts.
 */
import type { ReactNode } from 'react';
import { BrandLoaderSize } from '../../app/enumerations/app.ts';
import type { AnimationController } from '../../platform/animation/animation_controller.ts';
import { useAnimationController } from '../../platform/animation/use_animation.ts';
import { Column, Row } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { FilledButton } from '../controls/button.tsx';
import { AnimatedPageBackdrop } from '../backdrop/animated_page_backdrop.tsx';
import { BrandLoader } from '../progress/brand_loader.tsx';
import { DotSpinner } from '../progress/dot_spinner.tsx';
import { FocusOutline } from '../focus/focus_outline.tsx';
import { HomeLoadingSkeleton } from '../skeleton/home_loading_skeleton.tsx';
import { PageBackButton } from '../controls/page_back_button.tsx';
import { PageBelowTransition } from '../motion/page_below_transition.tsx';
import { PressScaleSurface } from '../controls/press_scale_surface.tsx';
import { RowFocusGroup } from '../focus/row_focus_group.tsx';
import { RevealAnimationScope, StaggeredEntrance } from '../motion/staggered_entrance.tsx';

/**
 * Buttons such as PageBackButton are disabled without a handler, so the enabled specimens need one
 * even though it does nothing.
 */
const doNothing = () => {};
/**
 * Serves as content, React key and stagger index alike: the press surfaces take the first three
 * (0, 1, 2), the transitions all six.
 */
const NUMBERS = [0, 1, 2, 3, 4, 5];

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Loaders',
    render: () => (
      <Column>
        {BrandLoaderSize.values.map((size) => (
          <Row key={size}>
            <BrandLoader size={size} />
            <BrandLoader size={size} tone="mono" />
          </Row>
        ))}
        <Row>
          <DotSpinner size={18} color="#ef1b2d" />
          <DotSpinner size={16} color="#f5f5f5" />
          <DotSpinner size={64} color="#f5f5f5" />
        </Row>
      </Column>
    ),
  },
  {
    name: 'Buttons to go back and to press',
    // The second back button has no onPressed and so shows the disabled state beside the enabled
    // one.
    render: () => (
      <Column>
        <Row>
          <PageBackButton label="Back" onPressed={doNothing} />
          <PageBackButton label="Back" />
        </Row>
        <RowFocusGroup>
          <Row>
            {NUMBERS.slice(0, 3).map((number) => (
              <PressScaleSurface key={number} onTap={doNothing} isFocusable cornerRadius={14}>
                <Card>Press {number}</Card>
              </PressScaleSurface>
            ))}
          </Row>
        </RowFocusGroup>
        <Row>
          <FocusOutline cornerRadius={999}>
            <FilledButton onPressed={doNothing}>Outlined by the keyboard</FilledButton>
          </FocusOutline>
        </Row>
      </Column>
    ),
  },
  { name: 'Page transitions', render: () => <Transitions /> },
  {
    name: 'Animated page backdrop',
    render: () => (
      <AnimatedPageBackdrop>
        <Column>
          <PageBackButton label="Back" onPressed={doNothing} />
        </Column>
      </AnimatedPageBackdrop>
    ),
  },
  {
    name: 'Home loading skeleton',
    render: () => <HomeLoadingSkeleton />,
  },
];

/**
 * A component rather than inline JSX in the entry, because hooks may only be called while a
 * component renders.
 */
function Transitions() {
  const entrance = useAnimationController({ durationMs: 560 }, 1);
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

/**
 * Only a completed animation runs backwards; any other status, even one still under way, goes
 * forward. Two presses after completion therefore reverse first, and then go forward unless the
 * status reads completed again.
 */
function turn(animation: AnimationController): void {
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
