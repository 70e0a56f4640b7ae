/*
 * Draws a poster of a given width with its caption below, both inside one pressable frame. The
 * frame hands its hover and focus flags to a render function. They go unchanged to the focus frame
 * around the artwork, and merge into one active state for the caption, so mouse and keyboard light
 * up the same card. Nothing is remembered here: a highlight reaches the parent only through its
 * callback.
 */
import type { ReactNode } from 'react';
import type { MenuPlace } from '../panels/popup_menu.tsx';
import { CardArtwork } from './card_artwork.tsx';
import { CardCaption } from './card_caption.tsx';
import { CardFocusFrame } from './card_focus_frame.tsx';
import { InteractiveCardFrame } from './interactive_card_frame.tsx';
import styles from './poster_card.module.css';

const SCALE = 1.05;

interface PosterCardProps {
  readonly title: string;
  readonly onTap: () => void;
  readonly posterUrl?: string | undefined;
  readonly subtitle?: string | undefined;
  /**
   * In CSS pixels, set on the outermost element. No height is set beside it, so that follows from
   * the styles and the caption.
   */
  readonly width: number;
  /** Over a corner of the poster. */
  readonly badge?: ReactNode;
  readonly onSecondaryPress?: (place: MenuPlace) => void;
  readonly onHighlightChanged?: (isHighlighted: boolean) => void;
}

/** A poster with its title below, for the mouse. */
export function PosterCard(props: PosterCardProps) {
  const { title, onTap, posterUrl, subtitle, width, badge, onSecondaryPress } = props;
  return (
    <div style={{ width }}>
      <InteractiveCardFrame
        label={title}
        onTap={onTap}
        onSecondaryPress={onSecondaryPress}
        onHighlightChanged={props.onHighlightChanged}
        scrollsIntoViewOnFocus
      >
        {(flags) => (
          <>
            <div className={styles.poster}>
              <CardFocusFrame flags={flags} scale={SCALE}>
                <CardArtwork url={posterUrl} />
                {badge && <div className={styles.badge}>{badge}</div>}
              </CardFocusFrame>
            </div>
            <CardCaption {...{ title, subtitle }} isActive={flags.hovered || flags.focused} />
          </>
        )}
      </InteractiveCardFrame>
    </div>
  );
}
