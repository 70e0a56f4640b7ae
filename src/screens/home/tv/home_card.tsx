/*
 * Draws a film or series as a poster card and ties it to the page: a press opens the title, and
 * gaining the focus lets the page take on its colour and warm it up. The helpers for focus and
 * placeholder serve the top-ten card as well. The card keeps no state of its own; what it shows
 * follows from its props and the texts.
 */
import movie from '@material-symbols/svg-400/rounded/movie-fill.svg';
import tv from '@material-symbols/svg-400/rounded/tv-fill.svg';
import { memo } from 'react';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { SearchResultCard } from '../../../orvy_design/cards/search_result_card.tsx';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import type { HomeActions } from '../actions/use_home_actions.ts';
import styles from './tv_home.module.css';
import type { FocusedTitle } from './use_focused_title.ts';

const FADE_IN_MS = 120;

export interface TvCardProps {
  readonly title: TmdbListItem;
  readonly actions: HomeActions;
  readonly focusedTitle: FocusedTitle;
  /** For the first card of a row: how much the focus likes to enter there. */
  readonly priority?: number | undefined;
}

/** A film or series in a row of the TV's home. */
export const HomeCard = memo(function HomeCard(props: TvCardProps) {
  const { title, actions, focusedTitle, priority } = props;
  const { titles } = useTexts();
  const kind = title.mediaType === 'tv' ? titles.series : titles.movie;
  // One element for three cases: no poster, a poster still loading and one that fails.
  const placeholder = <TitlePlaceholder mediaType={title.mediaType} />;
  // A missing year is filtered out, so the subtitle is then the kind alone, without a trailing
  // dot. Any priority, even 0, makes the card an entry point; leaving it out does not.
  return (
    <SearchResultCard
      title={title.title}
      subtitle={[kind, title.year].filter(Boolean).join(' · ')}
      artwork={
        title.posterUrl && (
          <NetworkArtwork
            url={title.posterUrl}
            fadeInMs={FADE_IN_MS}
            placeholder={placeholder}
            errorView={placeholder}
          />
        )
      }
      placeholder={placeholder}
      label={`home-card:${title.key}`}
      isEntryPoint={priority !== undefined}
      priority={priority}
      onSelect={() => actions.openTitle(title)}
      onFocusChange={(hasFocus) => hasFocus && showFocused(focusedTitle, title)}
    />
  );
});

export function showFocused(focusedTitle: FocusedTitle, title: TmdbListItem): void {
  focusedTitle.color(title);
  focusedTitle.warmUp(title);
}

export function TitlePlaceholder({ mediaType }: Pick<TmdbListItem, 'mediaType'>) {
  return (
    <div className={styles.placeholder}>
      <Icon image={mediaType === 'tv' ? tv : movie} size={46} />
    </div>
  );
}
