/*
 * Lays out the focus ring in its different uses. The top row has frames with a fixed highlight,
 * the middle one pressable surfaces between which the arrow keys move, and the last a button whose
 * ring follows the keyboard's focus.
 */
import { Column, Row } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { FilledButton } from '../controls/button.tsx';
import { PressScaleSurface } from '../controls/press_scale_surface.tsx';
import { FocusHighlightFrame } from './focus_highlight_frame.tsx';
import { FocusOutline } from './focus_outline.tsx';
import { RowFocusGroup } from './row_focus_group.tsx';

/**
 * The surfaces and the button get a callback that does nothing, since they are here for their
 * focus and not for an action.
 */
const doNothing = () => {};

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Focus of the keyboard',
    // The nested lists give four frames: outside the edge without and with the highlight, then the
    // same two inside it.
    render: () => (
      <Column>
        <Row>
          {[false, true].flatMap((isInside) =>
            [false, true].map((isHighlighted) => (
              <FocusHighlightFrame
                key={`${isInside} ${isHighlighted}`}
                isHighlighted={isHighlighted}
                isInside={isInside}
                cornerRadius={14}
              >
                <div style={{ width: 70, height: 100, borderRadius: 14, background: '#3a5a80' }} />
              </FocusHighlightFrame>
            )),
          )}
        </Row>
        <RowFocusGroup>
          <Row>
            {[1, 2, 3].map((number) => (
              <PressScaleSurface key={number} onTap={doNothing} isFocusable cornerRadius={14}>
                <div style={{ padding: 24, background: 'var(--surface-container)' }}>
                  Press {number}
                </div>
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
];
