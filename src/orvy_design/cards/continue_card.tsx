/*
 * Builds a landscape card for something half finished out of a frame that tracks the pointer and
 * the keyboard, a picture that grows, and a caption. The frame hands its flags to a function that
 * draws the content, so play disc, dimming, small buttons and caption all follow one `isActive`.
 * Being busy overrides this: the card then takes no tap, loses its small buttons and shows a
 * loader.
 */
import clear from '@material-symbols/svg-400/rounded/close.svg';
import info from '@material-symbols/svg-400/rounded/info.svg';
import { DesktopHeroIconPill } from '../controls/desktop_hero_icon_pill.tsx';
import type { MenuPlace } from '../panels/popup_menu.tsx';
import { BrandLoader } from '../progress/brand_loader.tsx';
import { SlimProgressBar } from '../progress/slim_progress_bar.tsx';
import { CardArtwork } from './card_artwork.tsx';
import { CardCaption } from './card_caption.tsx';
import { CardFocusFrame } from './card_focus_frame.tsx';
import { InteractiveCardFrame } from './interactive_card_frame.tsx';
import styles from './landscape_cards.module.css';
import { PlayDisc } from './play_disc.tsx';

/**
 * How much the picture grows while the card is active; the caption is outside of the picture's
 * frame and keeps its size.
 */
const SCALE = 1.04;
const PILL_SIZE = 34;

interface ContinueCardProps {
  readonly title: string;
  readonly onTap: () => void;
  readonly imageUrl?: string | undefined;
  /** On the picture; may be empty. */
  readonly caption: string;
  /** From 0 to 1; unknown when left out. */
  readonly progress?: number | undefined;
  readonly subtitle?: string | undefined;
  /**
   * Leaves the frame without `onTap`, which disables it: its flags then all read false, whatever
   * the mouse does. The picture is still dimmed, as the loader lies on it.
   */
  readonly isBusy: boolean;
  /**
   * Hidden while the card is inactive, but still mounted; only being busy takes both small buttons
   * out of the document.
   */
  readonly onInfo: () => void;
  readonly infoLabel: string;
  readonly onClear: () => void;
  readonly clearLabel: string;
  /**
   * Works while busy too, as the frame doesn't tie it to `onTap`.
   */
  readonly onSecondaryPress?: (place: MenuPlace) => void;
}

/** Something to go on with, for the mouse. */
export function ContinueCard(props: ContinueCardProps) {
  // A progress of 0 still draws an empty bar, because only undefined counts as unknown. An empty
  // caption draws no paragraph.
  const { title, onTap, imageUrl, caption, progress, subtitle, isBusy, onSecondaryPress } = props;
  const { onInfo, infoLabel, onClear, clearLabel } = props;
  return (
    <div className={styles.continue}>
      <InteractiveCardFrame
        label={title}
        onTap={isBusy ? undefined : onTap}
        onSecondaryPress={onSecondaryPress}
        scrollsIntoViewOnFocus
      >
        {(flags) => {
          // Focus on one of the small buttons doesn't set `focused`; the frame counts only focus
          // on itself.
          const isActive = flags.hovered || flags.focused;
          return (
            <>
              <div className={styles.picture}>
                <CardFocusFrame flags={flags} scale={SCALE}>
                  <CardArtwork url={imageUrl} />
                  <div className={styles.scrim} />
                  <div className={styles.dim} data-shown={isActive || isBusy} />
                  <div className={styles.centre}>
                    {isBusy ? (
                      <BrandLoader tone="mono" size="sm" />
                    ) : (
                      <PlayDisc size={54} isShown={isActive} />
                    )}
                  </div>
                  <div className={styles.foot}>
                    {caption && <p className={styles.overlay}>{caption}</p>}
                    {progress !== undefined && <SlimProgressBar value={progress} />}
                  </div>
                  {!isBusy && (
                    <div className={styles.actions} data-shown={isActive}>
                      <DesktopHeroIconPill
                        icon={info}
                        label={infoLabel}
                        onTap={onInfo}
                        size={PILL_SIZE}
                      />
                      <DesktopHeroIconPill
                        icon={clear}
                        label={clearLabel}
                        onTap={onClear}
                        size={PILL_SIZE}
                      />
                    </div>
                  )}
                </CardFocusFrame>
              </div>
              <CardCaption {...{ title, subtitle, isActive }} />
            </>
          );
        }}
      </InteractiveCardFrame>
    </div>
  );
}
