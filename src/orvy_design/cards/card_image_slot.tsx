/*
 * Draws a poster that can be tapped, with the title and a line of facts laid out inside it. The
 * tappable part takes the title as its spoken name and passes taps and focus changes on to the
 * caller. The rating is written in the language of the interface, which is read from a provider,
 * so the card is drawn again when that changes.
 */
import star from '@material-symbols/svg-400/rounded/star-fill.svg';
import { uiLocaleProvider } from '../../core/texts/app_locale.ts';
import { formatOneDecimal } from '../../core/texts/format_one_decimal.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { TvTappable } from '../../tv_focus/tv_tappable.tsx';
import { NetworkArtwork } from '../artwork/network_artwork.tsx';
import { Icon } from '../icons/icon.tsx';
import styles from './card_image_slot.module.css';

const RADIUS = 16;
const FADE_IN_MS = 120;

interface CardImageSlotProps {
  readonly title: string;
  /**
   * Without it the texts stand alone: no placeholder is drawn.
   */
  readonly posterUrl?: string | undefined;
  /**
   * Compared with undefined below and not tested for truth, so a rating of 0 is still shown with
   * its star.
   */
  readonly rating?: number | undefined;
  /**
   * An empty year counts as none; with no rating either, the line of facts is left out.
   */
  readonly year?: string | undefined;
  readonly onTap: () => void;
  /** For a remote. */
  readonly onFocusChange?: (hasFocus: boolean) => void;
}

/** A poster that has its title written on it. */
export function CardImageSlot(props: CardImageSlotProps) {
  const { title, posterUrl, rating, year, onTap, onFocusChange } = props;
  const locale = useProvider(uiLocaleProvider);
  return (
    <div className={styles.card}>
      <TvTappable borderRadius={RADIUS} spokenName={title} {...{ onTap, onFocusChange }}>
        <div className={styles.poster}>
          {posterUrl && <NetworkArtwork url={posterUrl} fadeInMs={FADE_IN_MS} />}
          <div className={styles.texts}>
            <p className={styles.title}>{title}</p>
            {(rating !== undefined || year) && (
              <p className={styles.facts}>
                {rating !== undefined && (
                  <span className={styles.rating}>
                    <Icon image={star} size={12} />
                    {formatOneDecimal(rating, locale)}
                  </span>
                )}
                {year}
              </p>
            )}
          </div>
        </div>
      </TvTappable>
    </div>
  );
}
