/*
 * Holds an empty focusable that draws the focus by a priority of 100, above the 90 of the
 * billboard's first button. When it unmounts with the focus still on it, the registry is asked to
 * find a new place.
 */
import { useLayoutEffect, useState } from 'react';
import { afterNextFrame } from '../../../platform/frames/after_next_frame.ts';
import { ElementFocusNode } from '../../../tv_focus/elements/element_focus_node.ts';
import { useTvFocusRegistry } from '../../../tv_focus/scope/tv_focus_registry_scope.tsx';
import { useTvFocusScopeData } from '../../../tv_focus/scope/use_tv_focus_scope_data.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import styles from './tv_home.module.css';

/** Keeps the remote's focus on the page until there is something to see; then that gets it. */
export function HomeAnchor({ label }: { label: string }) {
  const [node] = useState(() => new ElementFocusNode(label));
  const registry = useTvFocusRegistry();
  const data = useTvFocusScopeData();
  useLayoutEffect(
    () => () => {
      // A layout effect is cleaned up before React takes the element out, so the node can still
      // tell whether it has the focus. Waiting for a frame gives the content that replaces it time
      // to mount.
      if (node.hasFocus) afterNextFrame(() => registry?.restoreFocus(data, true));
    },
    [node, registry, data],
  );
  return (
    <div className={styles.anchor}>
      <TvFocusable
        region="tv-page"
        label={label}
        focusNode={node}
        borderRadius={0}
        isEntryPoint
        priority={100}
        successor="nobody"
      >
        {null}
      </TvFocusable>
    </div>
  );
}
