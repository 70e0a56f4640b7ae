/*
 * Lists specimens of the controls for the workbench: buttons, input fields, marks of choice, and
 * the error view together with the slot for the back button. Each entry renders on demand and
 * shows a control in its different states side by side, such as enabled next to disabled. Only the
 * chips hold state, so they live in a component of their own that the entry renders.
 */
import close from '@material-symbols/svg-400/rounded/close-fill.svg';
import refresh from '@material-symbols/svg-400/rounded/refresh-fill.svg';
import search from '@material-symbols/svg-400/rounded/search-fill.svg';
import { useState } from 'react';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { Column, Row } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { FilledButton, OutlinedButton, RaisedButton, TextButton } from './button.tsx';
import { ChipButton } from './chip_button.tsx';
import { ErrorRetryView } from './error_retry_view.tsx';
import { IconButton } from './icon_button.tsx';
import { InputField } from './input_field.tsx';
import { PageBackButton } from './page_back_button.tsx';
import { PageBackButtonSlot } from './page_back_button_slot.tsx';
import { SelectionCircle } from './selection_circle.tsx';
import { Switch } from './switch.tsx';

/**
 * Components kept as values, so one row template covers every look. Their function names serve as
 * React keys and must stay distinct.
 */
const BUTTONS = [FilledButton, RaisedButton, OutlinedButton, TextButton];
const doNothing = () => {};

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Buttons',
    render: () => (
      <Column>
        {BUTTONS.map((Button) => (
          <Row key={Button.name}>
            <Button onPressed={doNothing}>Watch</Button>
            <Button icon={refresh} onPressed={doNothing}>
              Retry
            </Button>
            <Button>Disabled</Button>
          </Row>
        ))}
        <Row>
          <IconButton icon={close} label="Close" onPressed={doNothing} />
          <IconButton icon={close} label="Close" />
          <PageBackButton label="Back" onPressed={doNothing} />
          <PageBackButton label="Back" />
        </Row>
      </Column>
    ),
  },
  {
    name: 'Input field',
    // Covers the cases the field treats differently: a hint without a label, both together, a
    // label over a filled field, and an error with a trailing button. The error text also marks
    // the input as invalid and describes it to screen readers.
    render: () => (
      <Column>
        <InputField hint="Search" leadingIcon={search} aria-label="Search" />
        <InputField label="Name" hint="As it is shown" />
        <InputField label="Address" defaultValue="http://example.com" />
        <InputField
          label="Code"
          defaultValue="12"
          errorText="The code has four digits."
          trailing={<IconButton icon={close} label="Clear" onPressed={doNothing} />}
        />
      </Column>
    ),
  },
  {
    name: 'Marks of choice',
    // The nested lists yield four circles: selected and enabled, selected and disabled, then the
    // same two unselected. The key joins both flags, as neither is unique alone.
    render: () => (
      <Column>
        <Row>
          {[true, false].flatMap((isSelected) =>
            [true, false].map((isEnabled) => (
              <SelectionCircle key={`${isSelected} ${isEnabled}`} {...{ isSelected, isEnabled }} />
            )),
          )}
        </Row>
        <Row>
          <Switch isOn />
          <Switch isOn={false} />
        </Row>
        <Chips />
      </Column>
    ),
  },
  {
    name: 'Error to retry, and the place of the back button',
    // The slot lies over the page, so it stands beside the centred error view and not inside its
    // grid.
    render: () => (
      <>
        <PageBackButtonSlot>
          <PageBackButton label="Back" onPressed={doNothing} />
        </PageBackButtonSlot>
        <div style={{ display: 'grid', placeContent: 'center', height: '100%' }}>
          <ErrorRetryView
            message="The page could not be loaded."
            onClose={doNothing}
            onRetry={doNothing}
          />
        </div>
      </>
    ),
  },
];

/**
 * One string holds the choice, so exactly one chip is selected: pressing Films replaces News and
 * both chips change in the same render. The layout decides which kind of chip is drawn.
 */
function Chips() {
  const [chosen, setChosen] = useState('News');
  const isTv = useIsTvLayout();
  return (
    <Row>
      {['News', 'Sports', 'Films'].map((label) => (
        <ChipButton
          key={label}
          label={label}
          isSelected={label === chosen}
          isTvStyle={isTv}
          onSelected={() => setChosen(label)}
        />
      ))}
    </Row>
  );
}
