/*
 * Puts a sample settings page into the workbench, to look at the scaffold, cards and rows together
 * without real settings behind them. The switch works on local state, while the other rows take a
 * press and do nothing.
 */
import devices from '@material-symbols/svg-400/rounded/devices.svg';
import { useState } from 'react';
import { SettingsSubpageScaffold } from '../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { ActionRow } from '../../orvy_design/rows/action_row.tsx';
import { SectionCard } from '../../orvy_design/rows/section_card.tsx';
import { SettingsRow } from '../../orvy_design/rows/settings_row.tsx';
import { ToggleRow } from '../../orvy_design/rows/toggle_row.tsx';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { InRouter } from '../../workbench/in_router.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Settings: frame of a page',
    // The example is wrapped in InRouter because it is drawn here outside the routes of the app.
    render: () => (
      <InRouter>
        <Example />
      </InRouter>
    ),
  },
];

/**
 * This is a component of its own because its hooks must run while a component renders, and render
 * above is a plain function that just returns elements.
 */
function Example() {
  const [isOn, setIsOn] = useState(true);
  // On a TV the focus starts on the first switch, so the focused look of a row can be seen at
  // once.
  const isTv = useIsTvLayout();
  return (
    <SettingsSubpageScaffold
      title="Playback"
      description="How films, episodes and channels play on this device."
    >
      <SectionCard title="Episodes">
        <ToggleRow
          autofocus={isTv}
          title="Play the next episode"
          subtitle="As soon as one has ended"
          value={isOn}
          onChanged={setIsOn}
          hasDivider
        />
        <SettingsRow title="Languages" hasChevron onTap={() => undefined} />
      </SectionCard>
      <SectionCard>
        <ActionRow
          title="Forget all devices"
          icon={devices}
          isDestructive
          onTap={() => undefined}
        />
      </SectionCard>
    </SettingsSubpageScaffold>
  );
}
