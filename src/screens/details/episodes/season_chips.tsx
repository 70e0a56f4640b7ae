/*
 * Draws the seasons as a group of radio chips and keeps the selected one centred in the scrolling
 * row. The choice itself lives in the season model: a tap calls select, and the new selection
 * comes back through the props and moves the row.
 */
import { useLayoutEffect, useRef } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ChipButton } from '../../../orvy_design/controls/chip_button.tsx';
import { centreInRow } from '../../../orvy_design/layout/centre_in_row.ts';
import { useEdgeFade } from '../../../orvy_design/layout/use_edge_fade.ts';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import styles from './episodes.module.css';
import type { SeasonModel } from './season_model.ts';

/**
 * Given to the selected chip alone, so that TV focus entering the row prefers it.
 */
const ENTRY_PRIORITY = 30;

/** One for each season, in a row that scrolls and fades where it goes on. */
export function SeasonChips({ seasons, selected, select }: SeasonModel) {
  const { details } = useTexts();
  const isTv = useIsTvLayout();
  const [row, follow] = useEdgeFade(seasons.length);
  const chosen = useRef<HTMLDivElement>(null);
  // Runs before the browser paints, so the row isn't seen at its old position first. With no
  // season selected the ref stays empty and nothing moves.
  useLayoutEffect(() => {
    if (row.current && chosen.current) centreInRow(row.current, chosen.current);
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- another choice lies elsewhere
  }, [row, selected, seasons.length]);
  // The ref sits on the wrapper of the selected chip and moves along with the selection. Keys by
  // season number keep the chips' elements, and with them the focus, when another one is chosen.
  return (
    <div ref={row} className={styles.chips} role="radiogroup" onScroll={follow}>
      {seasons.map(({ seasonNumber, name }) => (
        <div key={seasonNumber} ref={seasonNumber === selected ? chosen : undefined}>
          <ChipButton
            label={name.trim() || details.season(seasonNumber)}
            isSelected={seasonNumber === selected}
            isCompact
            isTvStyle={isTv}
            tvEntryPriority={seasonNumber === selected ? ENTRY_PRIORITY : undefined}
            focusId={`season:${seasonNumber}`}
            onSelected={() => select(seasonNumber)}
          />
        </div>
      ))}
    </div>
  );
}
