/*
 * Draws the seasons as a radio group of chips and brings the selected one to the middle of the
 * row. The selection belongs to the parent: a tap only reports a season number, and the marked
 * chip moves once the new selection comes back as a prop.
 */
import { useLayoutEffect, useRef } from 'react';
import type { TmdbSeason } from '../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { centreInRow } from '../../orvy_design/layout/centre_in_row.ts';
import { TvTappable } from '../../tv_focus/tv_tappable.tsx';
import styles from './episode_picker.module.css';

interface SeasonChipsProps {
  readonly seasons: readonly TmdbSeason[];
  readonly selected: number;
  readonly onSelected: (seasonNumber: number) => void;
}

/** The seasons of a series in a row that scrolls sideways. */
export function SeasonChips({ seasons, selected, onSelected }: SeasonChipsProps) {
  const { details } = useTexts();
  const row = useRef<HTMLDivElement>(null);
  // Doubles as the index among the row's children, so each season must stay exactly one direct
  // child. An unknown season gives -1, finds no child and leaves the row where it is.
  const place = seasons.findIndex(({ seasonNumber }) => seasonNumber === selected);
  // Runs after the chips are laid out but before the browser paints, so the row isn't first seen
  // at the old place. It runs again only when the index changes.
  useLayoutEffect(() => {
    const chosen = row.current?.children[place];
    if (row.current && chosen) centreInRow(row.current, chosen);
  }, [place]);
  return (
    <div ref={row} role="radiogroup" className={styles.seasons}>
      {seasons.map(({ seasonNumber, name }) => (
        <div key={seasonNumber} className={styles.seasonPlace}>
          <TvTappable
            role="radio"
            isChecked={seasonNumber === selected}
            borderRadius={8}
            onTap={() => onSelected(seasonNumber)}
          >
            <span className={styles.season} data-selected={seasonNumber === selected}>
              {name.trim() || details.season(seasonNumber)}
            </span>
          </TvTappable>
        </div>
      ))}
    </div>
  );
}
