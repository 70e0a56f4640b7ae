import { useEffect } from 'react';
import { useAfterNextFrame } from '../../platform/frames/use_after_next_frame.ts';
import { useIsTopPage } from '../../platform/navigator/use_page.ts';
import { focusedNode } from '../elements/element_focus_node.ts';
import { useTvFocusScopeData } from './use_tv_focus_scope_data.ts';

/** The shell of a TV leads the focus into pages. Where there is none, the page itself takes a lost one. */
export function useFocusWithoutShell(): void {
  const { registry } = useTvFocusScopeData();
  const later = useAfterNextFrame();
  // Also when what lay over the page is gone.
  useIsTopPage();
  useEffect(() =>
    later(() => {
      const hasShell = registry?.bestNode('tv-rail') !== undefined;
      if (!hasShell && !focusedNode()) registry?.bestNode('tv-page')?.focus();
    }),
  );
}
