/*
 * Shows the numbers of channels, films and series, one tile for each. The counts come ready from
 * the caller and go on unchanged, so a count of 0 still gets its tile.
 */
import live from '@material-symbols/svg-400/rounded/live_tv-fill.svg';
import movie from '@material-symbols/svg-400/rounded/movie-fill.svg';
import series from '@material-symbols/svg-400/rounded/tv_guide-fill.svg';
import { useTexts } from '../../core/texts/use_texts.ts';
import { CountTile } from '../../orvy_design/rows/count_tile.tsx';
import styles from './source_counts.module.css';

interface SourceCountsProps {
  readonly channels: number;
  readonly films: number;
  readonly series: number;
}

/**
 * The props stay in one object because `series` is also the name of the imported icon.
 */
export function SourceCounts(props: SourceCountsProps) {
  const { sourcePages: words } = useTexts();
  return (
    <div className={styles.counts}>
      <CountTile label={words.channels} icon={live} count={props.channels} />
      <CountTile label={words.films} icon={movie} count={props.films} />
      <CountTile label={words.series} icon={series} count={props.series} />
    </div>
  );
}
