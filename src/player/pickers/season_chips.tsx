import type { TmdbSeason } from '../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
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
  return (
    <div role="radiogroup" className={styles.seasons}>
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
