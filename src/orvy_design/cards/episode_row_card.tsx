/*
 * Builds a landscape card for an episode, with its number, title and overview below the still. The
 * frame reports how it is pointed at, and that one state drives the dimming, the play disc and the
 * options button. Being watched changes what lies on the picture. One callback opens the options,
 * whether they are asked for by a secondary click or by the button; only the place differs.
 */
import watched from '@material-symbols/svg-400/rounded/check_circle-fill.svg';
import options from '@material-symbols/svg-400/rounded/more_vert.svg';
import { useRef } from 'react';
import { DesktopHeroIconPill } from '../controls/desktop_hero_icon_pill.tsx';
import { Icon } from '../icons/icon.tsx';
import type { MenuPlace } from '../panels/popup_menu.tsx';
import { SlimProgressBar } from '../progress/slim_progress_bar.tsx';
import { CardArtwork } from './card_artwork.tsx';
import { CardFocusFrame } from './card_focus_frame.tsx';
import { InteractiveCardFrame } from './interactive_card_frame.tsx';
import styles from './landscape_cards.module.css';
import { PlayDisc } from './play_disc.tsx';

const SCALE = 1.04;
const PILL_SIZE = 34;

interface EpisodeRowCardProps {
  /** "E4". */
  readonly episodeLabel: string;
  readonly title: string;
  readonly onTap: () => void;
  readonly stillUrl?: string | undefined;
  readonly overview?: string | undefined;
  /**
   * Wins over `progress`: a watched episode shows no bar, even if one was left at 0.3. It shows a
   * check mark until the card is pointed at, then the play disc.
   */
  readonly isWatched: boolean;
  /** From 0 to 1. */
  readonly progress?: number | undefined;
  /**
   * Decides alone whether the badge appears; the text is passed in either case.
   */
  readonly isUpNext: boolean;
  /** Says so. */
  readonly badgeText: string;
  /**
   * Gets a place in the window: the pointer's for a secondary click, the button's lower left
   * corner otherwise.
   */
  readonly onOptions: (place: MenuPlace) => void;
  readonly optionsLabel: string;
}

/** An episode in a row, for the mouse. */
export function EpisodeRowCard(props: EpisodeRowCardProps) {
  // An unknown progress becomes 0, and the bar needs more than 0, so an episode not yet begun has
  // none.
  const { episodeLabel, title, onTap, stillUrl, overview, isWatched, progress = 0 } = props;
  const { isUpNext, badgeText, onOptions, optionsLabel } = props;
  // Points at the box around the button, because a menu opened by the button, perhaps from the
  // keyboard, has no pointer position to go by.
  const actions = useRef<HTMLDivElement>(null);
  const openBelowButton = () => {
    // Measured at the moment of the tap, since scrolling and the grown picture move the box. Left
    // 200 and bottom 60 give { x: 200, y: 60 }. Both numbers count from the window's edge, as
    // `clientX` and `clientY` do for a secondary click. Without an element the place is the
    // corner, 0 and 0.
    const { left = 0, bottom = 0 } = actions.current?.getBoundingClientRect() ?? {};
    onOptions({ x: left, y: bottom });
  };
  return (
    <div className={styles.episode}>
      <InteractiveCardFrame
        label={`${episodeLabel} · ${title}`}
        onTap={onTap}
        onSecondaryPress={onOptions}
        scrollsIntoViewOnFocus
      >
        {(flags) => {
          // False for a watched card at rest, which is when the check mark takes the place of the
          // disc.
          const isActive = flags.hovered || flags.focused;
          return (
            <>
              <div className={styles.picture}>
                <CardFocusFrame flags={flags} scale={SCALE}>
                  <CardArtwork url={stillUrl} />
                  {isWatched && <div className={styles.seen} />}
                  <div className={styles.dim} data-shown={isActive} />
                  <div className={styles.centre}>
                    {isWatched && !isActive ? (
                      <Icon image={watched} size={34} />
                    ) : (
                      <PlayDisc size={50} isShown={isActive} />
                    )}
                  </div>
                  {isUpNext && <p className={styles.badge}>{badgeText}</p>}
                  {!isWatched && progress > 0 && (
                    <div className={styles.edge}>
                      <SlimProgressBar value={progress} />
                    </div>
                  )}
                  <div ref={actions} className={styles.actions} data-shown={isActive}>
                    <DesktopHeroIconPill
                      icon={options}
                      label={optionsLabel}
                      onTap={openBelowButton}
                      size={PILL_SIZE}
                    />
                  </div>
                </CardFocusFrame>
              </div>
              <p className={styles.number}>{episodeLabel}</p>
              <p className={styles.title} data-active={isActive}>
                {title}
              </p>
              {overview && <p className={styles.overview}>{overview}</p>}
            </>
          );
        }}
      </InteractiveCardFrame>
    </div>
  );
}
