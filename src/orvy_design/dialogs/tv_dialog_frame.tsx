import { createContext, useContext, useEffect, type ReactNode } from 'react';
import { restoreLostFocus } from '../../tv_focus/scope/restore_lost_focus.ts';
import { TvShellRegionView } from '../../tv_focus/scope/tv_shell_region_view.tsx';
import { useTvFocusScopeData } from '../../tv_focus/scope/use_tv_focus_scope_data.ts';

const TvDialogContext = createContext(false);

/** Gives a dialog to the remote control. */
export function TvDialogFrame({ children }: { children: ReactNode }) {
  const { history } = useTvFocusScopeData();
  // The page below gives the focus back to what had it; but that may be gone, as after a deletion.
  useEffect(() => () => void restoreLostFocus(history), [history]);
  return (
    <TvDialogContext value>
      <TvShellRegionView>{children}</TvShellRegionView>
    </TvDialogContext>
  );
}

export function useIsInTvDialog(): boolean {
  return useContext(TvDialogContext);
}
