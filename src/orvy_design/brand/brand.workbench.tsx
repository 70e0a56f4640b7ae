/*
 * Lists the workbench examples of the brand: the artwork in its tones, the logo slot at rest and
 * busy, and the logo of the rail. The last two need hooks, so they are components of their own,
 * and their buttons change the state that the logos follow.
 */
import { motionValue } from 'motion';
import { useState } from 'react';
import { useAnimationController } from '../../platform/animation/use_animation.ts';
import { Column, Row } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { BrandBackdrop } from '../backdrop/brand_backdrop.tsx';
import { FilledButton } from '../controls/button.tsx';
import { ShellSettingsScope } from '../shells/shell_settings_scope.tsx';
import { BrandLogo } from './brand_logo.tsx';
import { BrandLogoMode } from './brand_logo_slot.tsx';
import { BrandLogoSlot } from './brand_logo_slot.tsx';
import { BrandMark } from './brand_mark.tsx';
import { BrandTitle } from './brand_title.tsx';
import { BrandTone } from './brand_tone.ts';

/**
 * Two labels, so that the busy slots have more than one task to tell of.
 */
const TASKS = ['Indexing Home cinema', 'Indexing Sunday football'];

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Brand artwork',
    // One row for each tone puts mark and title side by side, with the tone's name behind them.
    render: () => (
      <BrandBackdrop>
        <Column>
          {BrandTone.values.map((tone) => (
            <Row key={tone}>
              <BrandMark size={48} tone={tone} />
              <BrandTitle height={64} tone={tone} />
              {tone}
            </Row>
          ))}
        </Column>
      </BrandBackdrop>
    ),
  },
  {
    name: 'Brand logo slot',
    render: () => <Slots />,
  },
  {
    name: 'Brand logo of the rail',
    surfaces: ['tv'],
    render: () => <RailLogo />,
  },
];

function Slots() {
  const [isBusy, setIsBusy] = useState(false);
  // The scope passes the busy state and the labels to the slots, which get only mode, tone and
  // size as properties. Each mode appears at three sizes, with both tones in a row; the key needs
  // mode and size, as neither alone is unique among the rows.
  return (
    <ShellSettingsScope isBusy={isBusy} taskLabels={isBusy ? TASKS : []}>
      <Column>
        <Row>
          <FilledButton onPressed={() => setIsBusy(!isBusy)}>
            {isBusy ? 'Finish the tasks' : 'Start tasks'}
          </FilledButton>
        </Row>
        {BrandLogoMode.values.flatMap((mode) =>
          [18, 28, 40].map((size) => (
            <Row key={`${mode} ${size}`}>
              <BrandLogoSlot mode={mode} tone="color" size={size} />
              <BrandLogoSlot mode={mode} tone="mono" size={size} />
            </Row>
          )),
        )}
      </Column>
    </ShellSettingsScope>
  );
}

function RailLogo() {
  // Collapsing is a little quicker than expanding, 260 ms against 320.
  const expansion = useAnimationController({ durationMs: 320, reverseDurationMs: 260 });
  const turn = () => {
    // Only a fully expanded logo collapses. A press during either movement leads to the expanded
    // state, since the status is not yet, or no longer, completed.
    if (expansion.status === 'completed') expansion.reverse();
    else expansion.forward();
  };
  // The first logo follows the button. The five below stand still at moments of the change: at 0.4
  // and 0.5 mark and title overlap, while at 0.6 the mark has gone.
  return (
    <Column>
      <BrandLogo expansion={expansion.value} />
      {[0.25, 0.4, 0.5, 0.6, 0.75].map((value) => (
        <BrandLogo key={value} expansion={motionValue(value)} />
      ))}
      <Row>
        <FilledButton onPressed={turn}>Expand or collapse</FilledButton>
      </Row>
    </Column>
  );
}
