import { createContext, useCallback, useContext } from 'react';
import { useMobileShell } from '../shells/mobile_shell_scope.ts';

interface SnackBarAction {
  readonly actionLabel: string;
  readonly onAction: () => void;
}

export interface SnackBarContent extends Partial<SnackBarAction> {
  readonly message: string;
  /** What a bar covers of the screen's foot, in logical pixels. */
  readonly bottomInset: number;
}

/** Without a host around it, nobody shows anything. */
export const SnackBarContext = createContext<(content: SnackBarContent) => void>(() => {});

/** `const showAppSnackBar = useAppSnackBar()`: one line over the page, which goes by itself. */
export function useAppSnackBar(): (message: string, action?: SnackBarAction) => void {
  const show = useContext(SnackBarContext);
  const bottomInset = useMobileShell()?.bottomInset ?? 0;
  return useCallback(
    (message, action) => show({ message, ...action, bottomInset }),
    [show, bottomInset],
  );
}
