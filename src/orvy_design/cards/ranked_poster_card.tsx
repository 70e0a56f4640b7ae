/*
 * Draws a large outlined rank with a poster over part of it, as one pressable card. The
 * surrounding frame reports hover and focus, and both the colour of the number and the focus frame
 * of the poster follow from these flags. No title is drawn, so the label is where the name is
 * given.
 */
import type { MenuPlace } from '../panels/popup_menu.tsx';
import { OutlinedNumberText } from '../text/outlined_number_text.tsx';
import { CardArtwork } from './card_artwork.tsx';
import { CardFocusFrame } from './card_focus_frame.tsx';
import { InteractiveCardFrame } from './interactive_card_frame.tsx';
import styles from './ranked_poster_card.module.css';

const SCALE = 1.05;

interface RankedPosterCardProps {
  /** From 1 on. */
  readonly rank: number;
  readonly title: string;
  readonly onTap: () => void;
  readonly posterUrl?: string | undefined;
  readonly onSecondaryPress?: (place: MenuPlace) => void;
  readonly onHighlightChanged?: (isHighlighted: boolean) => void;
}

/** A poster that half covers its number. */
export function RankedPosterCard(props: RankedPosterCardProps) {
  const { rank, title, onTap, posterUrl, onSecondaryPress, onHighlightChanged } = props;
  // Rank 3 of “Drama” is labelled “3. Drama”. The last two digits of the colours are the opacity:
  // `e6` is 230 of 255, about 90 %, and `6b` is 107 of 255, about 42 %, so the number brightens
  // with hover or focus alike.
  return (
    <InteractiveCardFrame
      label={`${rank}. ${title}`}
      onTap={onTap}
      onSecondaryPress={onSecondaryPress}
      onHighlightChanged={onHighlightChanged}
      scrollsIntoViewOnFocus
    >
      {(flags) => (
        <div className={styles.card}>
          <OutlinedNumberText
            text={String(rank)}
            color={flags.hovered || flags.focused ? '#ffffffe6' : '#ffffff6b'}
            className={styles.rank}
          />
          <div className={styles.poster}>
            <CardFocusFrame flags={flags} scale={SCALE}>
              <CardArtwork url={posterUrl} />
            </CardFocusFrame>
          </div>
        </div>
      )}
    </InteractiveCardFrame>
  );
}
