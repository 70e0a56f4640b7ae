/*
 * Shows a list of entries at a point of the window, as a layer of the router. The layer's close
 * function travels down as onChosen, so a click on an entry closes the menu and settles the
 * caller's promise with that entry's value. Floating UI keeps the menu in sight, while focus
 * starts at the first entry and the arrow keys move it.
 */
import { autoUpdate, flip, shift, useFloating } from '@floating-ui/react';
import { type KeyboardEvent, useLayoutEffect } from 'react';
import type { PageKind } from '../../platform/navigator/page.ts';
import type { Router } from '../../platform/navigator/router.ts';
import { Icon } from '../icons/icon.tsx';
import styles from './popup_menu.module.css';

/** In the window. */
export interface MenuPlace {
  readonly x: number;
  readonly y: number;
}

export interface MenuEntry<Value> {
  readonly value: Value;
  readonly icon: string;
  /**
   * Also the React key of the entry, so no two entries of a menu may share a text.
   */
  readonly text: string;
}

const menuKind: PageKind = { name: 'menu', durationMs: 0 };

/** Opens a menu at a place. Ends with what was chosen from it, if anything. */
export function showPopupMenu<Value>(
  router: Router,
  place: MenuPlace,
  entries: readonly MenuEntry<Value>[],
): Promise<Value | undefined> {
  return router.showLayer<Value>(
    (close) => <PopupMenu place={place} entries={entries} onChosen={close} />,
    { kind: menuKind, placeItems: 'start' },
  );
}

interface PopupMenuProps<Value> {
  readonly place: MenuPlace;
  readonly entries: readonly MenuEntry<Value>[];
  readonly onChosen: (value: Value) => void;
}

function PopupMenu<Value>({ place: { x, y }, entries, onChosen }: PopupMenuProps<Value>) {
  // By itself shift moves a menu with this placement only sideways; crossAxis lets it move up and
  // down as well, for when neither side of the point has room. autoUpdate places it again after a
  // resize.
  const { refs, floatingStyles } = useFloating({
    strategy: 'fixed',
    placement: 'bottom-start',
    // A screen that was turned may end above that place.
    middleware: [flip(), shift({ padding: 8, crossAxis: true })],
    whileElementsMounted: autoUpdate,
  });
  // There is no element to hang the menu on, so an empty rectangle at the point takes its place.
  // Depending on x and y, not on the place object, avoids setting it again for equal numbers.
  useLayoutEffect(() => {
    refs.setPositionReference({ getBoundingClientRect: () => new DOMRect(x, y, 0, 0) });
  }, [refs, x, y]);
  return (
    <div
      ref={refs.setFloating}
      role="menu"
      className={styles.menu}
      style={floatingStyles}
      onKeyDown={moveBetweenEntries}
    >
      {entries.map(({ value, icon, text }, index) => (
        <button
          key={text}
          role="menuitem"
          autoFocus={index === 0}
          className={styles.entry}
          onClick={() => onChosen(value)}
        >
          <MenuItemLabel icon={icon} text={text} />
        </button>
      ))}
    </div>
  );
}

export function MenuItemLabel({ icon, text }: { icon: string; text: string }) {
  return (
    <>
      <Icon image={icon} size={20} />
      <span>{text}</span>
    </>
  );
}

function moveBetweenEntries(event: KeyboardEvent<HTMLElement>): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  // Other keys keep their usual effect.
  if (!step) return;
  event.preventDefault();
  const entries = [...event.currentTarget.querySelectorAll('button')];
  const present = entries.findIndex((entry) => entry === document.activeElement);
  // Adding the length keeps the remainder from going negative: with 2 entries, up from 0 gives (0
  // - 1 + 2) % 2 = 1, and down from 1 gives 0.
  entries[(present + step + entries.length) % entries.length]?.focus();
}
