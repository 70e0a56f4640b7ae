/*
 * Shows the moving backdrop and the gradient scrim in the workbench, each filling its own example.
 */
import { Column } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { PageBackButton } from '../controls/page_back_button.tsx';
import { AnimatedPageBackdrop } from './animated_page_backdrop.tsx';
import { GradientScrim } from './gradient_scrim.tsx';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Animated page backdrop',
    render: () => (
      <AnimatedPageBackdrop>
        <Column>
          <PageBackButton label="Back" onPressed={() => {}} />
        </Column>
      </AnimatedPageBackdrop>
    ),
  },
  {
    name: 'Gradient scrim',
    // The green ground makes visible where the gradients are transparent. The linear one lies
    // lowest, as it comes first in the list, and the red circle is measured against the scrim's
    // shorter side.
    render: () => (
      <div style={{ position: 'relative', height: '100%', background: '#5a7' }}>
        <GradientScrim
          gradients={[
            'linear-gradient(90deg, #000c, #0000)',
            'radial-gradient(circle 80cqmin at 50% 100%, #d90416, #d9041600)',
          ]}
        />
      </div>
    ),
  },
];
