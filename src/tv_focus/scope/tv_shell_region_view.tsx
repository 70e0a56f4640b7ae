import { useEffect, useRef } from 'react';
import type { ReactNode } from 'react';
import { ShellRegionTraversalPolicy } from '../regions/shell_region_traversal_policy.ts';
import { governMoves } from './move_focus.ts';
import { useTvFocusScopeData } from './use_tv_focus_scope_data.ts';

/** Keeps the arrow keys to rows, columns and regions, for the TV shell and its dialogs. */
export function TvShellRegionView({ children }: { children: ReactNode }) {
  const root = useRef<HTMLDivElement>(null);
  const { registry, history } = useTvFocusScopeData();
  useEffect(() => {
    if (!root.current) return undefined;
    return governMoves(root.current, new ShellRegionTraversalPolicy(registry, history));
  }, [registry, history]);
  return (
    <div ref={root} style={{ display: 'contents' }}>
      {children}
    </div>
  );
}
