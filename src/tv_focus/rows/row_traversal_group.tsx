import { useEffect, useRef } from 'react';
import type { FocusEvent, KeyboardEvent, ReactNode } from 'react';
import { focusNodeOf, focusedNode, usableNodes } from '../elements/element_focus_node.ts';
import { isDirection, remoteKeyOf } from '../keys/remote_key.ts';
import { moveFocus } from '../scope/move_focus.ts';
import { useTvFocusScopeData } from '../scope/use_tv_focus_scope_data.ts';
import { enterStop, findStop, markRow, rowAround } from './focus_stops.ts';
import type { RowFocusTraversalPolicy } from './row_focus_traversal_policy.ts';

interface RowTraversalGroupProps {
  /** The same one for as long as the row lives. */
  readonly policy: RowFocusTraversalPolicy;
  readonly children: ReactNode;
}

/** Gives a row its own way of moving the focus. It adds nothing to the layout. */
export function RowTraversalGroup({ policy, children }: RowTraversalGroupProps) {
  const root = useRef<HTMLDivElement>(null);
  const isTv = useTvFocusScopeData().registry !== undefined;
  useEffect(() => (root.current ? markRow(root.current, policy) : undefined), [policy]);
  // On TV the focus scope has all keys.
  useEffect(() => (isTv ? undefined : takeTabs()), [isTv]);

  const takeArrow = (event: KeyboardEvent) => {
    const key = remoteKeyOf(event);
    const from = focusedNode();
    if (isTv || event.defaultPrevented || !isDirection(key) || !from) return;
    event.preventDefault();
    const nodes = usableNodes().filter((node) => rowAround(node.element) === policy);
    if (policy.move(from, key, nodes) || key === 'left' || key === 'right') return;
    moveFocus(key);
  };
  return (
    <div
      ref={root}
      style={{ display: 'contents' }}
      onFocus={(event: FocusEvent<HTMLElement>) => policy.remember(focusNodeOf(event.target))}
      onKeyDown={takeArrow}
    >
      {children}
    </div>
  );
}

let rowCount = 0;

/** One listener for all rows: to find the next stop takes a look at the whole page. */
function takeTabs(): () => void {
  if (rowCount++ === 0) window.addEventListener('keydown', stopOnce);
  return () => {
    if (--rowCount === 0) window.removeEventListener('keydown', stopOnce);
  };
}

/** Lets Tab enter or leave a row in one step; everywhere else the browser knows the way. */
function stopOnce(event: globalThis.KeyboardEvent): void {
  if (event.defaultPrevented || event.key !== 'Tab') return;
  const stop = findStop(event.shiftKey ? -1 : 1);
  if (!stop || !(stop.row ?? rowAround(document.activeElement))) return;
  event.preventDefault();
  enterStop(stop);
}
