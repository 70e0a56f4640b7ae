import { type CSSProperties, type ReactNode, type TouchEvent, useRef, useState } from 'react';
import { findScrollable } from '../../tv_focus/elements/find_scrollable.ts';
import { ProgressCircle } from '../progress/progress_circle.tsx';
import styles from './pull_to_refresh.module.css';

/** How far a finger pulls until letting go refreshes. */
const ENOUGH_PX = 110;
/** From here on it is clear where a finger wants to go. */
const DECIDED_PX = 8;

interface PullToRefreshProps {
  /** Ends when there is something new to see. */
  readonly onRefresh: () => Promise<void>;
  readonly children: ReactNode;
}

/** A page that loads anew when it is pulled down from its top. */
export function PullToRefresh({ onRefresh, children }: PullToRefreshProps) {
  const [share, setShare] = useState(0);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const pull = useRef<{ readonly x: number; readonly y: number; isDown: boolean }>(undefined);

  const begin = ({ touches, target }: TouchEvent) => {
    const finger = touches.item(0);
    const scroller = target instanceof Element && findScrollable(target, 'vertical');
    const isAtTop = !scroller || scroller.scrollTop <= 0;
    pull.current =
      finger && touches.length === 1 && isAtTop && !isRefreshing
        ? { x: finger.clientX, y: finger.clientY, isDown: false }
        : undefined;
  };
  const follow = ({ touches }: TouchEvent) => {
    const { current } = pull;
    const finger = touches.item(0);
    if (!current || !finger) return;
    const down = finger.clientY - current.y;
    const aside = Math.abs(finger.clientX - current.x);
    if (!current.isDown) {
      if (Math.max(Math.abs(down), aside) < DECIDED_PX) return;
      // Whoever scrolls the page or one of its rows doesn't pull any more.
      if (down < aside) {
        pull.current = undefined;
        return;
      }
      current.isDown = true;
    }
    setShare(Math.min(Math.max(down / ENOUGH_PX, 0), 1));
  };
  const end = () => {
    pull.current = undefined;
    setShare(0);
  };
  const refresh = async () => {
    end();
    if (share < 1) return;
    setIsRefreshing(true);
    try {
      await onRefresh();
    } catch {
      // The page says itself what it can't load.
    } finally {
      setIsRefreshing(false);
    }
  };
  return (
    <div
      className={styles.page}
      onTouchStart={begin}
      onTouchMove={follow}
      onTouchEnd={() => void refresh()}
      onTouchCancel={end}
    >
      {children}
      <div
        className={styles.indicator}
        data-shown={isRefreshing || share > 0}
        data-pulled={share > 0}
        style={{ '--share': isRefreshing ? 1 : share } as CSSProperties}
      >
        {(isRefreshing || share > 0) && (
          <ProgressCircle size={20} value={isRefreshing ? undefined : share} />
        )}
      </div>
    </div>
  );
}
