import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { FocusEvent } from 'react';
import { useAfterNextFrame } from '../../platform/frames/use_after_next_frame.ts';
import { usePage } from '../../platform/navigator/use_page.ts';
import { ElementFocusNode } from '../elements/element_focus_node.ts';
import type { FocusNode } from '../regions/focus_node.ts';
import type { Rectangle } from '../regions/geometry.ts';
import { revealInPage, revealInRow } from '../reveal/reveal.ts';
import { handOverFocus } from './hand_over_focus.ts';
import { useTvFocusScopeData } from './use_tv_focus_scope_data.ts';

export interface FocusTargetOptions {
  /** Names the element, like "rail:Home". */
  readonly label?: string;
  /** "tv-page", "tv-overlay", "tv-rail" or "tv-player-controls". */
  readonly region?: string;
  /** Whether moves into the region prefer it, the highest priority first. */
  readonly isEntryPoint?: boolean;
  readonly priority?: number;
  readonly autofocus?: boolean;
  /** Who gets the focus when it goes while having it: its nearest neighbour by default, or nobody. */
  readonly successor?: FocusNode | 'nobody';
  /** For callers that want to give it the focus themselves. */
  readonly focusNode?: ElementFocusNode;
  readonly onFocusChange?: (hasFocus: boolean) => void;
}

/** Makes an element known to the focus scope, and keeps it in sight while it has the focus. */
export function useFocusTarget(options: FocusTargetOptions) {
  const { label, region, isEntryPoint, priority, focusNode, onFocusChange } = options;
  const [ownNode] = useState(() => new ElementFocusNode(label));
  const node = focusNode ?? ownNode;
  const { registry, history } = useTvFocusScopeData();
  const page = usePage();
  const later = useAfterNextFrame();
  const lastRectangle = useRef<Rectangle>(undefined);

  // Before the one below, which forgets the region.
  useHandOver(node, lastRectangle, options.successor);
  useLayoutEffect(() => {
    if (region !== undefined) registry?.register(region, node, { isEntryPoint, priority });
    else registry?.unregister(node);
  }, [registry, region, node, isEntryPoint, priority]);
  useLayoutEffect(() => () => registry?.unregister(node), [registry, node]);
  const isFirst = useRef(options.autofocus);
  useEffect(() => {
    // An element on a covered page can't take it.
    if (isFirst.current) later(() => node.focus());
  }, [later, node]);

  return {
    ref: node.attach,
    onFocus(event: FocusEvent<HTMLElement>) {
      if (event.target !== event.currentTarget) return;
      // Measuring before the frame would cost the layout twice.
      later(() => {
        lastRectangle.current = node.measure();
      });
      // The rail lies around the pages and belongs to none.
      const route = page?.entry.type === 'page' ? page.state.path : undefined;
      const sharesPage = (other: FocusNode) =>
        other instanceof ElementFocusNode && page?.contains(other.element) === true;
      history?.record({ node, region, route, sharesPage });
      revealInPage(event.currentTarget);
      revealInRow(event.currentTarget);
      onFocusChange?.(true);
    },
    onBlur(event: FocusEvent<HTMLElement>) {
      if (event.target === event.currentTarget) onFocusChange?.(false);
    },
  };
}

function useHandOver(
  node: ElementFocusNode,
  lastRectangle: { readonly current: Rectangle | undefined },
  successor: FocusTargetOptions['successor'],
): void {
  const data = useTvFocusScopeData();
  const page = usePage();
  const latest = useRef({ node, data, page, successor });
  useLayoutEffect(() => {
    latest.current = { node, data, page, successor };
  });
  useLayoutEffect(
    () => () => {
      const { node: leaving, successor: chosen, ...around } = latest.current;
      // The page below a leaving one knows by itself where its focus was.
      if (chosen === 'nobody' || !leaving.hasFocus || around.page?.isLeaving) return;
      // The page may have scrolled since; but what is hidden first can't be measured any more.
      const last = leaving.measure() ?? lastRectangle.current;
      if (last) handOverFocus(leaving, last, around.data, chosen);
    },
    [lastRectangle],
  );
}
