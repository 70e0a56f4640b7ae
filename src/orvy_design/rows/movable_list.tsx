/*
 * Lets people reorder a list that its owner holds: a move hands a new array to `onMoved`, and the
 * new order shows once the owner passes it back as `items`. On a TV each row gets two buttons,
 * elsewhere a handle to drag or to use with the arrow keys; buttons and keys both go through
 * `move`. During a drag a list of keys decides the order instead, until `drop` reports the result
 * once. After a move by button or key, useFocusAfterMove returns the focus.
 */
import handle from '@material-symbols/svg-400/rounded/drag_indicator-fill.svg';
import down from '@material-symbols/svg-400/rounded/keyboard_arrow_down-fill.svg';
import up from '@material-symbols/svg-400/rounded/keyboard_arrow_up-fill.svg';
import { Reorder, useDragControls } from 'motion/react';
import {
  type KeyboardEvent,
  type ReactNode,
  useLayoutEffect,
  useReducer,
  useRef,
  useState,
} from 'react';
import { useTexts } from '../../core/texts/use_texts.ts';
import { ElementFocusNode } from '../../tv_focus/elements/element_focus_node.ts';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { Icon } from '../icons/icon.tsx';
import styles from './movable_list.module.css';

export interface MovableItem {
  /**
   * Serves as React key, as the value that is dragged and as the entry in the dragged order, so it
   * must be unique and stay the same when the row moves.
   */
  readonly key: string;
  /** For those who can't see which one a button moves. */
  readonly name: string;
}

interface MovableListProps<Item extends MovableItem> {
  readonly items: readonly Item[];
  /** Gets all of them in their new order, once people let go. */
  readonly onMoved: (items: readonly Item[]) => void;
  /** Draws one; `mover` is what people move it with. */
  readonly children: (item: Item, mover: ReactNode) => ReactNode;
}

/** Rows in an order that people choose: by dragging, with the arrow keys, or with the buttons of a TV. */
export function MovableList<Item extends MovableItem>(props: MovableListProps<Item>) {
  const { items, onMoved, children } = props;
  const isTv = useIsTvLayout();
  /** While one is dragged: what is dragged must not jump back when the list is given anew. */
  const [draggedOrder, setDraggedOrder] = useState<readonly string[]>();
  /** Rows are only measured as they are drawn again. */
  const [, measure] = useReducer((times: number) => times + 1, 0);
  // The dragged order is laid over the current items, so one that the owner removes during a drag
  // disappears at once.
  const shown = draggedOrder ? inOrder(items, draggedOrder) : items;
  // Tells whether the item could move; at either end nothing is reported. Two, moved by 1 in One,
  // Two, Three, goes from 1 to 2: without it the list is One, Three, and putting it in at 2 gives
  // One, Three, Two.
  const move = (item: Item, offset: number): boolean => {
    // Looks for the very object, not for its key, so `item` must come from the current `items`.
    const from = items.indexOf(item);
    const to = from + offset;
    if (to < 0 || to >= items.length) return false;
    onMoved(items.toSpliced(from, 1).toSpliced(to, 0, item));
    return true;
  };
  const drop = () => {
    // `shown` still holds the dragged order in this call, although the state is cleared here. A
    // drag that changed no places never set an order, so nothing is reported for it.
    setDraggedOrder(undefined);
    if (draggedOrder) onMoved(shown);
  };
  if (isTv) {
    return shown.map((item, index) => (
      <div key={item.key}>
        {children(
          item,
          <MoveButtons
            item={item}
            place={index}
            isLast={index === shown.length - 1}
            onMove={(offset) => move(item, offset)}
          />,
        )}
      </div>
    ));
  }
  // The values are keys because strings stay equal when the owner builds new item objects for each
  // drawing.
  return (
    <Reorder.Group
      as="div"
      axis="y"
      values={shown.map(({ key }) => key)}
      onReorder={setDraggedOrder}
    >
      {shown.map((item, index) => (
        <DraggableRow
          key={item.key}
          item={item}
          place={index}
          onMove={(offset) => move(item, offset)}
          onGrab={measure}
          onDrop={drop}
        >
          {(mover) => children(item, mover)}
        </DraggableRow>
      ))}
    </Reorder.Group>
  );
}

interface DraggableRowProps {
  readonly item: MovableItem;
  /**
   * Counted from 0; the focus is given back when this changes.
   */
  readonly place: number;
  readonly onMove: (offset: number) => boolean;
  readonly onGrab: () => void;
  readonly onDrop: () => void;
  readonly children: (mover: ReactNode) => ReactNode;
}

function DraggableRow(props: DraggableRowProps) {
  const { item, place, onMove, onGrab, onDrop, children } = props;
  const { common } = useTexts();
  const drag = useDragControls();
  const button = useRef<HTMLButtonElement>(null);
  const keepFocus = useFocusAfterMove(place, () => button.current?.focus());
  const moveByKey = (event: KeyboardEvent) => {
    // Any other key gives undefined and keeps its usual effect, such as Tab.
    const offset = { ArrowUp: -1, ArrowDown: 1 }[event.key];
    if (offset === undefined) return;
    // Keeps the page from scrolling with the arrow, also when the row is at an end and stays.
    event.preventDefault();
    // After a refused move the place wouldn't change, and the request would wait and take the
    // focus at some later move.
    if (onMove(offset)) keepFocus();
  };
  // With `dragListener` off, only the handle starts a drag, and the rest of the row stays free for
  // presses.
  return (
    <Reorder.Item
      as="div"
      value={item.key}
      className={styles.row}
      dragListener={false}
      dragControls={drag}
      whileDrag={{ zIndex: 1, scale: 1.02, backgroundColor: 'var(--surface-container)' }}
      onDragEnd={onDrop}
    >
      {children(
        <button
          ref={button}
          type="button"
          className={styles.handle}
          aria-label={common.move(item.name)}
          onPointerDown={(event) => {
            // `measure` counts up, so its state differs each time and React draws the rows again,
            // with which they are measured for this drag.
            onGrab();
            drag.start(event);
          }}
          onKeyDown={moveByKey}
        >
          <Icon image={handle} size={20} />
        </button>,
      )}
    </Reorder.Item>
  );
}

interface MoveButtonsProps {
  readonly item: MovableItem;
  readonly place: number;
  readonly isLast: boolean;
  readonly onMove: (offset: number) => boolean;
}

/**
 * At the top and at the bottom the button that leads nowhere is still drawn, only without its
 * action.
 */
function MoveButtons({ item, place, isLast, onMove }: MoveButtonsProps) {
  const { common } = useTexts();
  return (
    <div className={styles.buttons}>
      <MoveButton
        icon={up}
        name={common.moveUp(item.name)}
        label={`up:${item.key}`}
        place={place}
        isEnabled={place > 0}
        onPressed={() => onMove(-1)}
      />
      <MoveButton
        icon={down}
        name={common.moveDown(item.name)}
        label={`down:${item.key}`}
        place={place}
        isEnabled={!isLast}
        onPressed={() => onMove(1)}
      />
    </div>
  );
}

function MoveButton(props: {
  icon: string;
  name: string;
  /**
   * Names the focus node and isn't what is spoken; the direction and the key make it differ from
   * button to button.
   */
  label: string;
  place: number;
  isEnabled: boolean;
  onPressed: () => boolean;
}) {
  const { icon, name, label, place, isEnabled, onPressed } = props;
  // Kept in state so that the node that gets the focus later is the same one that TvFocusable was
  // given.
  const [focusNode] = useState(() => new ElementFocusNode(label));
  const keepFocus = useFocusAfterMove(place, () => focusNode.focus());
  const press = () => {
    if (onPressed()) keepFocus();
  };
  return (
    <TvFocusable
      region="tv-page"
      label={label}
      spokenName={name}
      focusNode={focusNode}
      borderRadius={12}
      onSelect={isEnabled ? press : undefined}
    >
      <span className={styles.button} data-enabled={isEnabled}>
        <Icon image={icon} size={22} />
      </span>
    </TvFocusable>
  );
}

/** A row that changes its place in the page loses the focus: this gives it back when it has moved. */
function useFocusAfterMove(place: number, focus: () => void): () => void {
  // The place at the time of the request; undefined while nobody waits.
  const placeBefore = useRef<number>(undefined);
  // Runs after every drawing, before the browser paints. Asked at place 0, it waits through
  // drawings at 0; at 1 it clears the request and gives the focus once, so later drawings don't
  // take it again.
  useLayoutEffect(() => {
    if (placeBefore.current === undefined || placeBefore.current === place) return;
    placeBefore.current = undefined;
    focus();
  });
  // To be called in the same handler as the move, while `place` is still the old one.
  return () => {
    placeBefore.current = place;
  };
}

/** New ones, which the order doesn't name, come last. */
function inOrder<Item extends MovableItem>(
  items: readonly Item[],
  order: readonly string[],
): readonly Item[] {
  // With the order b, a the items a, b, c get the places 1, 0 and 2, which makes them b, a, c.
  const placeOf = ({ key }: Item): number => {
    const place = order.indexOf(key);
    return place < 0 ? order.length : place;
  };
  // Sorting is stable, so several new items, which share the last place, keep their order among
  // themselves.
  return items.toSorted((a, b) => placeOf(a) - placeOf(b));
}
