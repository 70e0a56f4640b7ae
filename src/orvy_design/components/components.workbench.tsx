import type { ReactNode } from 'react';
import { BrandLoaderSize } from '../../app/enumerations/app.ts';
import type { AnimationController } from '../../platform/animation/animation_controller.ts';
import { useAnimationController } from '../../platform/animation/use_animation.ts';
import { OnSurface } from '../../workbench/on_surface.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { FilledButton } from '../controls/button.tsx';
import { AnimatedPageBackdrop } from './animated_page_backdrop.tsx';
import { BrandLoader } from './brand_loader.tsx';
import { DotSpinner } from './dot_spinner.tsx';
import { FocusOutline } from './focus_outline.tsx';
import { HomeLoadingSkeleton } from './home_loading_skeleton.tsx';
import { PageBackButton } from './page_back_button.tsx';
import { PageBelowTransition } from './page_below_transition.tsx';
import { PressScaleSurface } from './press_scale_surface.tsx';
import { RowFocusGroup } from './row_focus_group.tsx';
import { RevealAnimationScope, StaggeredEntrance } from './staggered_entrance.tsx';

const doNothing = () => {};
const NUMBERS = [0, 1, 2, 3, 4, 5];

export const items: readonly WorkbenchItem[] = [
  item('Loaders', () => (
    <>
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
    </>
  )),
  item('Buttons to go back and to press', () => (
    <>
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
      <FocusOutline cornerRadius={999}>
        <FilledButton onPressed={doNothing}>Outlined by the keyboard</FilledButton>
      </FocusOutline>
    </>
  )),
  item('Page transitions', () => <Transitions />),
  {
    name: 'Animated page backdrop',
    render: ({ surface }) => (
      <OnSurface surface={surface}>
        <AnimatedPageBackdrop>
          <Rows>
            <PageBackButton label="Back" onPressed={doNothing} />
          </Rows>
        </AnimatedPageBackdrop>
      </OnSurface>
    ),
  },
  {
    name: 'Home loading skeleton',
    render: ({ surface }) => (
      <OnSurface surface={surface}>
        <HomeLoadingSkeleton />
      </OnSurface>
    ),
  },
];

function Transitions() {
  const entrance = useAnimationController({ durationMs: 560 }, 1);
  const covering = useAnimationController({ durationMs: 600, reverseDurationMs: 380 });
  return (
    <>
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
    </>
  );
}

function turn(animation: AnimationController): void {
  if (animation.status === 'completed') animation.reverse();
  else animation.forward();
}

function item(name: string, draw: () => ReactNode): WorkbenchItem {
  return {
    name,
    render: ({ surface }) => (
      <OnSurface surface={surface}>
        <Rows>{draw()}</Rows>
      </OnSurface>
    ),
  };
}

function Card({ children }: { children: ReactNode }) {
  return (
    <div style={{ padding: 24, borderRadius: 14, background: 'var(--surface-container)' }}>
      {children}
    </div>
  );
}

function Rows({ children }: { children: ReactNode }) {
  return (
    <div style={{ display: 'grid', gap: 24, padding: 24, justifyItems: 'start' }}>{children}</div>
  );
}

function Row({ children }: { children: ReactNode }) {
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: 24, alignItems: 'center' }}>
      {children}
    </div>
  );
}
