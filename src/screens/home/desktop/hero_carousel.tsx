/*
 * Shows one title at a time, with its picture, copy and actions, and moves on to the next when its
 * turn ends. The index belongs to the parent: both the end of a turn and a click on the page
 * indicator go out through onIndexChanged, and the picture and copy change once the new index
 * comes back. Hover, focus, a covering page or the parent's isPaused each suspend the turns. The
 * next title is rendered hidden beforehand, so its artwork and logo are asked for early.
 */
import { type MouseEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { titleLogoProvider } from '../../../catalog/tmdb/tmdb_providers.ts';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { BackdropZoomArt } from '../../../orvy_design/artwork/backdrop_zoom_art.tsx';
import { FocusWithinBuilder } from '../../../orvy_design/focus/focus_within_builder.tsx';
import { HeroCopy } from '../../../orvy_design/hero/hero_copy.tsx';
import { HeroPageIndicator } from '../../../orvy_design/hero/hero_page_indicator.tsx';
import { HeroScrim } from '../../../orvy_design/hero/hero_scrim.tsx';
import { useRotation } from '../../../orvy_design/hero/use_rotation.ts';
import { motionAwareDuration } from '../../../orvy_design/motion/motion_aware_duration.ts';
import { SlideSwitch } from '../../../orvy_design/motion/slide_switch.tsx';
import {
  RevealAnimationScope,
  StaggeredReveal,
} from '../../../orvy_design/motion/staggered_reveal.tsx';
import { CrossFade } from '../../../orvy_design/page_art/cross_fade.tsx';
import { curves } from '../../../platform/animation/curves.ts';
import { useAnimationController } from '../../../platform/animation/use_animation.ts';
import { useIsTopPage } from '../../../platform/navigator/use_page.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import styles from './hero_carousel.module.css';

const ENTRANCE_MS = 820;
const PICTURE_MS = 700;
const COPY_MS = 460;
/** Whoever clicked as the titles changed meant the one before. */
const HOLD_MS = 600;

interface HeroCarouselProps {
  /** At least one. */
  readonly items: readonly TmdbListItem[];
  /**
   * Has to lie within items; the carousel does not wrap it.
   */
  readonly index: number;
  /**
   * Gets the place to go to. Unless the parent passes it back as index, nothing changes on the
   * stage.
   */
  readonly onIndexChanged: (index: number) => void;
  /**
   * The parent's own reason to stand still, which adds to those the carousel finds itself.
   */
  readonly isPaused: boolean;
  /** A click on the picture. */
  readonly onOpen: () => void;
  /** What can be done with the title that is shown. */
  readonly children: ReactNode;
}

/** The titles of the day, which take turns while nobody points at them. */
export function HeroCarousel(props: HeroCarouselProps) {
  const { items, index, onIndexChanged, isPaused, onOpen, children } = props;
  const title = items[index]!;
  // Set for a mouse alone: a touch also enters the stage, but should not hold the turns.
  const [isHovered, setIsHovered] = useState(false);
  // Keyboard focus on any control inside holds the turns, so the title does not change under
  // somebody about to press a pill.
  const [hasFocus, setHasFocus] = useState(false);
  const isTop = useIsTopPage();
  // Starts at -Infinity so that clicks before the first change pass: the time since then is
  // Infinity, which is never below HOLD_MS.
  const lastChange = useRef(-Infinity);
  // Names the current turn for both the rotation and the page indicator. It differs as soon as the
  // index or the number of titles does.
  const turn = `${index} of ${items.length}`;
  const isRunning = items.length > 1 && isTop && !isPaused && !isHovered && !hasFocus;
  useRotation({
    turn,
    isRunning,
    onEnd() {
      // Noted just for changes that come by themselves. Choosing a page in the indicator calls
      // onIndexChanged directly, so the clicks after it are not held.
      lastChange.current = performance.now();
      onIndexChanged((index + 1) % items.length);
    },
  });
  // Wraps at the end: with 3 titles, index 2 is followed by 0. A single title is its own
  // successor, and then nothing is rendered in advance.
  const next = items[(index + 1) % items.length]!;
  const entrance = useAnimationController({ durationMs: motionAwareDuration(ENTRANCE_MS) });
  // Depends on the controller and not on the title, so the entrance is not replayed at each turn.
  // React takes whatever forward returns as the cleanup.
  useEffect(() => entrance.forward(), [entrance]);

  // Runs in the capture phase on the stage, so stopping the event keeps it from the picture, the
  // pills and the indicator alike. After a change at 10000 ms, a click at 10400 is swallowed and
  // one at 10600 goes through.
  const holdClicks = (event: MouseEvent) => {
    if (performance.now() - lastChange.current < HOLD_MS) event.stopPropagation();
  };
  return (
    <FocusWithinBuilder onFocusChange={setHasFocus}>
      {() => (
        <div
          className={styles.stage}
          onPointerEnter={({ pointerType }) => setIsHovered(pointerType === 'mouse')}
          onPointerLeave={() => setIsHovered(false)}
          // A focus that a click leaves behind would stop the turns for good.
          onMouseDown={(event) => event.preventDefault()}
          onClickCapture={holdClicks}
        >
          {/* Loaded and decoded before its turn, or the stage would be dark for a moment. */}
          {next !== title && (
            <div key={next.key} className={styles.next} aria-hidden>
              <BackdropZoomArt url={pictureOf(next)} />
              <Copy title={next} />
            </div>
          )}
          <div className={styles.picture} onClick={onOpen}>
            <CrossFade viewKey={title.key} durationMs={PICTURE_MS} ease={curves.easeOut}>
              <BackdropZoomArt url={pictureOf(title)} />
            </CrossFade>
          </div>
          <HeroScrim />
          <RevealAnimationScope value={entrance}>
            <div className={styles.texts}>
              <div className={styles.copies}>
                <SlideSwitch
                  viewKey={title.key}
                  durationMs={COPY_MS}
                  way="4%"
                  className={styles.copy}
                >
                  <Copy title={title} />
                </SlideSwitch>
              </div>
              <StaggeredReveal start={0.3} length={0.55} slide={18} className={styles.actions}>
                {children}
              </StaggeredReveal>
            </div>
          </RevealAnimationScope>
          {items.length > 1 && (
            <div className={styles.pages}>
              <HeroPageIndicator
                count={items.length}
                current={index}
                {...{ turn, isRunning }}
                labelOf={(place) => items[place]!.title}
                onSelect={onIndexChanged}
              />
            </div>
          )}
        </div>
      )}
    </FocusWithinBuilder>
  );
}

/**
 * Rendered for the shown title and, hidden, for the next one, which starts the logo lookup before
 * its turn. An empty overview falls back to the tagline; that takes || because ?? would keep the
 * empty string.
 */
function Copy({ title: item }: { title: TmdbListItem }) {
  const { titles, home } = useTexts();
  const { key, provider, title, mediaType, year = '', rating, overview } = item;
  const logo = useProvider(titleLogoProvider({ id: key, idProvider: provider }));
  return (
    <HeroCopy
      title={title}
      logoUrl={logo.value}
      isLogoPending={logo.isLoading}
      metaParts={[mediaType === 'tv' ? titles.series : titles.movie, year]}
      rating={rating}
      overview={overview || home.tagline}
    />
  );
}

/**
 * Prefers the wide backdrop to the poster. With neither, the result is undefined.
 */
function pictureOf({ backdropUrl, posterUrl }: TmdbListItem): string | undefined {
  return backdropUrl ?? posterUrl;
}
