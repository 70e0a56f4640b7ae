/*
 * Draws a poster with its rank beside it, focusable like the other title cards and with the same
 * reactions to a press and to the focus. The number lies outside the focusable, so the spoken name
 * carries it for whoever listens.
 */
import { memo } from 'react';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { OutlinedNumberText } from '../../../orvy_design/text/outlined_number_text.tsx';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import { showFocused, TitlePlaceholder, type TvCardProps } from './home_card.tsx';
import styles from './top_ten_card.module.css';

const FADE_IN_MS = 120;
const RADIUS = 14;

/** A title with its place among those that are watched most. */
export const TopTenCard = memo(function TopTenCard(props: TvCardProps & { readonly rank: number }) {
  // The rank is for show and speech only. The focus label is made from the title's key, so it
  // stays the same when the title moves up or down.
  const { title, rank, actions, focusedTitle, priority } = props;
  const placeholder = <TitlePlaceholder mediaType={title.mediaType} />;
  // From 10 on the number has two digits, and the card is marked as wide.
  return (
    <div className={styles.card} data-wide={rank >= 10}>
      <div className={styles.poster}>
        <TvFocusable
          region="tv-page"
          label={`top10-card:${title.key}`}
          spokenName={`${rank}. ${title.title}`}
          borderRadius={RADIUS}
          tint={false}
          isEntryPoint={priority !== undefined}
          priority={priority}
          onSelect={() => actions.openTitle(title)}
          onFocusChange={(hasFocus) => hasFocus && showFocused(focusedTitle, title)}
        >
          {title.posterUrl ? (
            <NetworkArtwork
              url={title.posterUrl}
              fadeInMs={FADE_IN_MS}
              placeholder={placeholder}
              errorView={placeholder}
            />
          ) : (
            placeholder
          )}
        </TvFocusable>
      </div>
      <OutlinedNumberText
        text={String(rank)}
        color="currentcolor"
        outlineWidth={1.75}
        className={styles.rank}
      />
    </div>
  );
});
