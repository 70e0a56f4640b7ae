/*
 * Turns the entries to go on with into cards for PhoneRail, which gets them along with a height
 * and a focus policy. The device decides the card width, and the height follows from it. Callers
 * hear of a tap or a long press by the entry's index.
 */
import { useState } from 'react';
import { PairedRowFocusTraversalPolicy } from '../../tv_focus/rows/paired_row_focus_traversal_policy.ts';
import { type ContinueCardModel, RailItemSlot } from '../cards/rail_item_slot.tsx';
import { requestFocusAndReveal } from '../focus/request_focus_and_reveal.ts';
import { PhoneRail } from './phone_rail.tsx';

const PHONE_CARD_WIDTH = 150;
const TABLET_CARD_WIDTH = 264;
/** The title and the line below it. */
const TEXTS_HEIGHT = 46;

interface HomeContinueRailProps {
  readonly title: string;
  /**
   * Their ids are the React keys of the cards, so they must differ within the rail.
   */
  readonly entries: readonly ContinueCardModel[];
  readonly isTablet: boolean;
  readonly infoLabel: string;
  /** They get the place of the entry. */
  readonly onOpen: (index: number) => void;
  readonly onLongPress: (index: number) => void;
  readonly onInfo: (index: number) => void;
}

/** What to go on with, on a phone. */
export function HomeContinueRail(props: HomeContinueRailProps) {
  const { title, entries, isTablet, infoLabel, onOpen, onLongPress, onInfo } = props;
  // Made once, so the rail gets the same policy object at each render.
  const [policy] = useState(() => new PairedRowFocusTraversalPolicy(requestFocusAndReveal));
  const width = isTablet ? TABLET_CARD_WIDTH : PHONE_CARD_WIDTH;
  // A 16:9 picture plus the texts: 84.375 + 46 = 130.375 on a phone, 148.5 + 46 = 194.5 on a
  // tablet.
  return (
    <PhoneRail
      title={title}
      height={(width * 9) / 16 + TEXTS_HEIGHT}
      gap={12}
      policy={policy}
      cards={entries.map((entry, index) => (
        <RailItemSlot
          key={entry.id}
          {...{ index, entry, width, infoLabel }}
          onOpen={() => onOpen(index)}
          onLongPress={() => onLongPress(index)}
          onInfo={() => onInfo(index)}
        />
      ))}
    />
  );
}
