import chevronLeft from '@material-symbols/svg-400/rounded/chevron_left.svg';
import chevronRight from '@material-symbols/svg-400/rounded/chevron_right.svg';
import { Children, type MouseEvent } from 'react';
import { curves } from '../../platform/animation/curves.ts';
import { animateScroll } from '../../tv_focus/reveal/animate_scroll.ts';
import { TitledCardRail, type TitledCardRailProps } from '../cards/titled_card_rail.tsx';
import { Icon } from '../icons/icon.tsx';
import { motionAwareDuration } from '../motion/motion_aware_duration.ts';
import styles from './tv_poster_rail.module.css';

/** That of a poster 192 wide, and what a row keeps free above and below it. */
const ROW_HEIGHT = 288 + 16;
const STEP = 640;
const STEP_MS = 260;

type TvPosterRailProps = Pick<TitledCardRailProps, 'title' | 'listKey' | 'cards'>;

/** Posters in a row on a TV. Whoever has a mouse there finds arrows. */
export function TvPosterRail({ title, listKey, cards }: TvPosterRailProps) {
  // Each keeps its own key, and with it the focus, when another comes before it.
  const posters = Children.map(cards, (card) => <div className={styles.card}>{card}</div>) ?? [];
  return (
    <div className={styles.rail}>
      <TitledCardRail
        title={title}
        listKey={listKey}
        rowHeight={ROW_HEIGHT}
        trailing={
          <div className={styles.arrows} aria-hidden>
            <RailArrowButton icon={chevronLeft} direction={-1} />
            <RailArrowButton icon={chevronRight} direction={1} />
          </div>
        }
        cards={posters}
      />
    </div>
  );
}

function RailArrowButton({ icon, direction }: { icon: string; direction: -1 | 1 }) {
  const scroll = ({ currentTarget }: MouseEvent) => {
    const row = currentTarget.closest('section')?.lastElementChild;
    if (!(row instanceof HTMLElement)) return;
    const max = row.scrollWidth - row.clientWidth;
    const target = Math.min(Math.max(row.scrollLeft + direction * STEP, 0), max);
    const durationS = motionAwareDuration(STEP_MS) / 1000;
    animateScroll(row, 'horizontal', target, { durationS, ease: curves.standard });
  };
  // A button would take the focus from the remote.
  return (
    <div className={styles.arrow} onMouseDown={(event) => event.preventDefault()} onClick={scroll}>
      <Icon image={icon} size={18} />
    </div>
  );
}
