/*
 * Frames a title's page with a collapsing header, the scrolled content and a bar that stays on
 * top. Each scroll event turns the position into one share from 0 to 1, and the parallax, the
 * fading head and the bar's title all derive from it. The hint of the page before supplies
 * pictures until the details arrive. The bar also lends an element to the content through a
 * context, so that views further down can place their buttons there.
 */
import backIcon from '@material-symbols/svg-400/rounded/arrow_back.svg';
import { useMotionValue, useTransform } from 'motion/react';
import { type CSSProperties, type ReactNode, type UIEvent, useState } from 'react';
import type { TmdbTitleDetails } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { PageEntranceFade } from '../../../orvy_design/motion/page_entrances.tsx';
import { AnimatedBox } from '../../../platform/animation/animated_box.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import type { DetailsRouteHint } from '../../titles/details_route_hint.ts';
import type { Headline } from '../details_page_frame.tsx';
import { BarActionsSlot } from './bar_actions_slot.ts';
import { DetailsIconButton } from './details_icon_button.tsx';
import { useDetailsSidePadding } from './details_side_padding.ts';
import { MobileDetailsBackdrop } from './mobile_details_backdrop.tsx';
import { MobilePosterThumb } from './mobile_poster_thumb.tsx';
import { MobileTitleBlock, MobileTitleSkeleton } from './mobile_title_block.tsx';
import styles from './phone.module.css';

/**
 * Subtracted from the header's height to get the distance over which it collapses, so it has to
 * match the height of the bar in the stylesheet.
 */
const BAR_HEIGHT = 56;
/** From here on the bar shows the title. */
const TITLE_FROM = 0.66;

interface MobileDetailsFrameProps {
  readonly hint: DetailsRouteHint | undefined;
  /** None while they load. */
  readonly details: TmdbTitleDetails | undefined;
  readonly headline: Headline | undefined;
  /**
   * Keeps the skeleton of the title away once there is nothing left to wait for.
   */
  readonly hasFailed: boolean;
  readonly children: ReactNode;
}

/** A title's page on a phone: a picture that shrinks to a bar as the page is scrolled. */
export function MobileDetailsFrame(props: MobileDetailsFrameProps) {
  const { hint, details, headline, hasFailed, children } = props;
  const { common } = useTexts();
  // Going back falls through to the home page when the router has nothing to pop, as after opening
  // the page by its address.
  const router = useRouter();
  // State rather than a ref: the element exists only after the first commit, and setting it
  // renders again so that the content learns of it.
  const [slot, setSlot] = useState<HTMLElement | null>(null);
  const side = useDetailsSidePadding();
  const { collapse, follow } = useCollapse();
  // Stays at 0 up to a share of 0.66 and then rises evenly, so at 0.83 both the bar's title and
  // the texts of the head are half visible.
  const barTitle = useTransform(collapse, [TITLE_FROM, 1], [0, 1]);
  const headTexts = useTransform(barTitle, (opacity) => 1 - opacity);
  const parallax = useTransform(collapse, (share) => `${25 * share}%`);
  // The hint goes first, so the poster that flew over is not swapped when the details load. The
  // backdrop does the opposite and prefers the details, as the hint may hold only a poster there.
  const posterUrl = hint?.posterUrl ?? details?.posterUrl;
  // With a flying poster the page itself does not fade in; the backdrop takes its time instead.
  const hasHero = hint?.heroTag !== undefined;
  // The keys hold the title, so the title block and the content are mounted anew when the headline
  // arrives or changes, and whatever state they had is lost.
  return (
    <PageEntranceFade isAnimated={!hasHero}>
      <div className={styles.page} style={{ '--side': `${side}px` } as CSSProperties}>
        <div className={styles.scroller} onScroll={follow}>
          <header className={styles.header}>
            <AnimatedBox className={styles.backdrop} style={{ y: parallax }}>
              <MobileDetailsBackdrop
                url={details?.backdropUrl ?? hint?.artUrl}
                isAnimated={hasHero}
              />
            </AnimatedBox>
            <div className={styles.shade} />
            <AnimatedBox className={styles.head} style={{ opacity: headTexts }}>
              {(posterUrl || hasHero) && <MobilePosterThumb url={posterUrl} tag={hint?.heroTag} />}
              {headline ? (
                <MobileTitleBlock key={headline.title} {...headline} rating={details?.rating} />
              ) : (
                !hasFailed && <MobileTitleSkeleton />
              )}
            </AnimatedBox>
          </header>
          <BarActionsSlot value={slot}>
            <div key={headline?.title ?? ''} className={styles.body}>
              {children}
            </div>
          </BarActionsSlot>
        </div>
        <div className={styles.bar}>
          <DetailsIconButton
            icon={backIcon}
            label={common.back}
            onTap={() => router.pop() || router.go('/home')}
          />
          <AnimatedBox className={styles.barTitle} style={{ opacity: barTitle }}>
            {headline?.title}
          </AnimatedBox>
          <div ref={setSlot} className={styles.barActions} />
        </div>
      </div>
    </PageEntranceFade>
  );
}

/** How much of the header is scrolled away, from 0 to 1. */
function useCollapse() {
  // A motion value changes styles without rendering the whole page on each scroll event.
  const collapse = useMotionValue(0);
  const follow = ({ target, currentTarget }: UIEvent) => {
    // Scrolling inside a nested element, such as a rail, must not move the header.
    if (target !== currentTarget) return;
    // The header has to remain the scroller's first child, since it is measured here.
    const header = currentTarget.firstElementChild;
    const way = (header?.clientHeight ?? 0) - BAR_HEIGHT;
    // A header of 333 pixels leaves a way of 277, so scrolling by 138.5 gives 0.5. The lower bound
    // of 1 avoids dividing by zero when the header is missing or no taller than the bar, and the
    // clamp absorbs overscrolling.
    collapse.set(Math.min(Math.max(currentTarget.scrollTop / Math.max(way, 1), 0), 1));
  };
  return { collapse, follow };
}
