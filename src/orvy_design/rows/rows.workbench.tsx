/*
 * Shows the rows in the workbench with sample data, in three entries. Two of them draw the
 * components Rows and Movable, which hold state; the third is plain markup. Presses change only
 * that local state or end in `doNothing`, so nothing outlasts the drawing of an entry.
 */
import remove from '@material-symbols/svg-400/rounded/delete-fill.svg';
import info from '@material-symbols/svg-400/rounded/info-fill.svg';
import movie from '@material-symbols/svg-400/rounded/movie-fill.svg';
import tune from '@material-symbols/svg-400/rounded/tune-fill.svg';
import { useState } from 'react';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { Icon } from '../icons/icon.tsx';
import { TabletMaxWidthBox } from '../layout/tablet_max_width_box.tsx';
import { ActionRow } from './action_row.tsx';
import { ChoiceGroup } from './choice_group.tsx';
import { CountTile } from './count_tile.tsx';
import { IconBadge } from './icon_badge.tsx';
import { LabelNote } from './label_note.tsx';
import { MovableList } from './movable_list.tsx';
import { RowWithControls } from './row_with_controls.tsx';
import { SettingsRow } from './settings_row.tsx';
import { ToggleRow } from './toggle_row.tsx';

/**
 * Given to rows that should appear as pressable: an ActionRow without a handler, for one, turns
 * its icon faint.
 */
const doNothing = () => {};
/**
 * One element for two rows, which works because a React element only describes what to draw.
 */
const tuneIcon = <Icon image={tune} size={20} />;

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Rows',
    // Returns an element instead of calling Rows, so that React keeps the hooks of Rows with that
    // component.
    render: () => <Rows />,
  },
  {
    name: 'Rows to move',
    render: () => <Movable />,
  },
  {
    name: 'Settings rows',
    // The first row shows its chevron because it has nothing else at its end. The second has a
    // long subtitle beside a trailing text, and the last has no `onTap` and only tells something.
    render: () => (
      <div style={{ padding: 16 }}>
        <TabletMaxWidthBox>
          <SettingsRow
            title="Playback"
            leading={tuneIcon}
            onTap={doNothing}
            hasChevron
            hasDivider
          />
          <SettingsRow
            title="Language"
            subtitle="What the app speaks, and what is played when a film has several languages"
            leading={tuneIcon}
            trailing="English"
            onTap={doNothing}
            hasDivider
          />
          <SettingsRow title="Version" trailing="1.0.0" />
        </TabletMaxWidthBox>
      </div>
    ),
  },
];

/**
 * Keeps just the names and builds new items for each drawing, which a drag survives because
 * MovableList goes by keys. The name is the key, so no two may be alike.
 */
function Movable() {
  const [names, setNames] = useState(['Salon', 'Bedroom', 'Kitchen']);
  // The mover stands beside the SettingsRow and not in it, so moving a row doesn't also press it.
  return (
    <div style={{ padding: 16 }}>
      <MovableList
        items={names.map((name) => ({ key: name, name }))}
        onMoved={(moved) => setNames(moved.map(({ name }) => name))}
      >
        {({ name }, mover) => (
          <RowWithControls controls={mover}>
            <SettingsRow title={name} onTap={doNothing} />
          </RowWithControls>
        )}
      </MovableList>
    </div>
  );
}

function Rows() {
  // Drives both switches: the second shows the opposite and turns its answer around. While this is
  // true the second is off; pressing it reports true, which sets this to false and turns the first
  // one off.
  const [isOn, setIsOn] = useState(true);
  // Must be the value of one of the options, or none would be checked. It can't become 'low' here,
  // since that option is disabled.
  const [quality, setQuality] = useState('auto');
  // The busy ActionRow gets a handler like the others, which it holds back itself. Of the two
  // counts, 1234567 is shown in groups and 999 is too short for them.
  return (
    <div style={{ display: 'grid', gap: 16, height: '100%', padding: 16, overflow: 'auto' }}>
      <div>
        <ToggleRow
          title="Play the next episode"
          subtitle="Starts it when the one before ends."
          leading={<IconBadge icon={movie} size={36} isAccent={isOn} />}
          value={isOn}
          onChanged={setIsOn}
          hasDivider
        />
        <ToggleRow title="Subtitles" value={!isOn} onChanged={(value) => setIsOn(!value)} />
      </div>
      <div>
        <ChoiceGroup
          options={[
            { value: 'auto', label: 'Automatic', description: 'Follows your connection.' },
            { value: 'high', label: 'High' },
            { value: 'low', label: 'Low', isEnabled: false },
          ]}
          selected={quality}
          onChanged={setQuality}
        />
      </div>
      <div>
        <ActionRow title="Index again" icon={movie} onTap={doNothing} hasDivider />
        <ActionRow title="Index again" icon={movie} onTap={doNothing} isBusy hasDivider />
        <ActionRow title="Remove the source" icon={remove} onTap={doNothing} isDestructive />
      </div>
      <LabelNote text="Changes hold from the next start on." icon={info} />
      <LabelNote text="This source answers slowly." icon={info} tone="warning" inset="0 16px" />
      <div style={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 12 }}>
        <CountTile label="Films" icon={movie} count={1_234_567} />
        <CountTile label="Series" icon={movie} count={999} />
      </div>
    </div>
  );
}
