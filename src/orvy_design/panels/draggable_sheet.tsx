import closeIcon from '@material-symbols/svg-400/rounded/close.svg';
import {
  createContext,
  type CSSProperties,
  type ReactNode,
  useContext,
  useId,
  useLayoutEffect,
  useRef,
} from 'react';
import { useTexts } from '../../core/texts/use_texts.ts';
import type { Layers } from '../../platform/navigator/router.ts';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { IconButton } from '../controls/icon_button.tsx';
import { adaptDialogForSurface } from '../dialogs/show_dialog.tsx';
import { SCROLL_ROUNDING_PX } from '../layout/scroll_rounding.ts';
import { colors } from '../theme/colors.ts';
import { bottomSheetKind } from './bottom_sheet.tsx';
import styles from './draggable_sheet.module.css';

/** The id of what names the sheet: its header, where it has one. */
const SheetTitleId = createContext<string | undefined>(undefined);

export function useSheetTitleId(): string | undefined {
  return useContext(SheetTitleId);
}

/** Shares of the screen's height. */
export interface SheetHeights {
  readonly initial: number;
  /** Pulled down to here, the sheet closes. */
  readonly min: number;
  readonly max: number;
}

/**
 * Slides up a sheet that grows as it is pulled up, and then scrolls. Ends when it is closed, with a
 * value or with none. A remote can't pull: on a TV it opens as high as it gets.
 */
export function showDraggableSheet<T = void>(
  layers: Layers,
  heights: SheetHeights,
  build: (close: (value?: T) => void) => ReactNode,
): Promise<T | undefined> {
  return layers.showLayer<T>(
    (close) =>
      adaptDialogForSurface(
        <DraggableSheet heights={heights} onClose={close}>
          {build(close)}
        </DraggableSheet>,
      ),
    { kind: bottomSheetKind, barrierColor: colors.sheetBarrier, placeItems: 'end center' },
  );
}

interface DraggableSheetProps {
  readonly heights: SheetHeights;
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/** One scrollable moves the sheet and its list: what lies above the sheet is the room to grow. */
function DraggableSheet({ heights, onClose, children }: DraggableSheetProps) {
  const { initial, min, max } = heights;
  const scroller = useRef<HTMLDivElement>(null);
  const room = useRef<HTMLDivElement>(null);
  const canBePulled = !useIsTvLayout();
  const titleId = useId();

  useLayoutEffect(() => {
    const element = scroller.current;
    if (!element || !canBePulled) return undefined;
    const place = () => {
      if (room.current?.hidden) return;
      const { scrollTop, clientHeight } = element;
      // No higher than it gets, or the list would be scrolled.
      element.scrollTop = Math.min(
        clientHeight,
        Math.max(scrollTop, (clientHeight * initial) / max),
      );
    };
    place();
    // A screen that was turned has another height.
    window.addEventListener('resize', place);
    return () => window.removeEventListener('resize', place);
  }, [initial, max, canBePulled]);

  const onScroll = () => {
    const element = scroller.current;
    if (!element || !room.current) return;
    // A list that got shorter than its sheet moves to its top, but that ends no scrolling.
    if (element.scrollHeight <= element.clientHeight) fixHeight();
    else if (room.current.hidden) return;
    else if (element.scrollTop <= (element.clientHeight * min) / max) onClose();
  };
  /** A list that was scrolled comes to a stop at its top, however hard it was pulled. */
  const fixHeight = () => {
    const element = scroller.current;
    if (!element || !room.current || !canBePulled) return;
    const before = room.current.offsetHeight;
    // Without the room the list may end further up, which changes `scrollTop` by itself.
    const { scrollTop } = element;
    // With one limit for both ways, rounding could lead back and forth between them.
    const isListScrolled = scrollTop >= (before === 0 ? 1 : before + SCROLL_ROUNDING_PX);
    if (isListScrolled === (before === 0)) return;
    room.current.hidden = isListScrolled;
    element.scrollTop = scrollTop + room.current.offsetHeight - before;
  };
  return (
    <div
      ref={scroller}
      className={styles.scroller}
      style={{ '--height': max } as CSSProperties}
      onScroll={onScroll}
      onScrollEnd={fixHeight}
    >
      {canBePulled && <div ref={room} className={styles.room} onClick={() => onClose()} />}
      <section role="dialog" aria-modal aria-labelledby={titleId} className={styles.sheet}>
        <SheetTitleId value={titleId}>{children}</SheetTitleId>
      </section>
    </div>
  );
}

interface SheetHeaderProps {
  readonly title: string;
  readonly onClose: () => void;
  /** Stays in sight together with the title. */
  readonly children?: ReactNode;
}

/** The part of a draggable sheet that doesn't scroll away. */
export function SheetHeader({ title, onClose, children }: SheetHeaderProps) {
  const texts = useTexts().common;
  return (
    <header className={styles.header}>
      <div className={styles.handle} />
      <div className={styles.titleRow}>
        <h2 id={useSheetTitleId()} className={styles.title}>
          {title}
        </h2>
        <IconButton icon={closeIcon} iconSize={20} label={texts.close} onPressed={onClose} />
      </div>
      {children}
    </header>
  );
}
