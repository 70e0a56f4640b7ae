import { createContext, createElement, type ReactNode, useContext } from 'react';
import { useIsTopPage } from '../../platform/navigator/use_page.ts';
import { useSnackBarInset } from '../notices/use_app_snack_bar.ts';

/** What the phone's header and bar cover of a page, in logical pixels. */
export interface MobileShellInsets {
  /** The status area and the header. */
  readonly topInset: number;
  /** The status area alone. */
  readonly safeTop: number;
  /** The bar, from the screen's bottom edge. */
  readonly bottomInset: number;
}

const MobileShellContext = createContext<MobileShellInsets | undefined>(undefined);

interface MobileShellScopeProps {
  readonly value: MobileShellInsets;
  readonly children: ReactNode;
}

/** Around the pages of the phone's shell. */
export function MobileShellScope({ value, children }: MobileShellScopeProps) {
  useSnackBarInset(useIsTopPage() ? value.bottomInset : 0);
  return createElement(MobileShellContext, { value }, children);
}

/** None outside of the phone's shell. */
export function useMobileShell(): MobileShellInsets | undefined {
  return useContext(MobileShellContext);
}
