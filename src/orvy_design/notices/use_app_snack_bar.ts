import { createContext, useCallback, useContext, useLayoutEffect } from 'react';

interface SnackBarAction {
  readonly actionLabel: string;
  readonly onAction: () => void;
}

export interface SnackBarContent extends Partial<SnackBarAction> {
  readonly message: string;
}

interface SnackBarPlace {
  readonly show: (content: SnackBarContent) => void;
  readonly setBottomInset: (inset: number) => void;
}

/** Without a host around it, nobody shows anything. */
export const SnackBarContext = createContext<SnackBarPlace>({
  show: () => {},
  setBottomInset: () => {},
});

/** `const showAppSnackBar = useAppSnackBar()`: one line over the page, which goes by itself. */
export function useAppSnackBar(): (message: string, action?: SnackBarAction) => void {
  const { show } = useContext(SnackBarContext);
  return useCallback((message, action) => show({ message, ...action }), [show]);
}

/** Keeps snack bars above a bar that covers so much of the screen's foot, in logical pixels. */
export function useSnackBarInset(inset: number): void {
  const { setBottomInset } = useContext(SnackBarContext);
  useLayoutEffect(() => {
    setBottomInset(inset);
    return () => setBottomInset(0);
  }, [setBottomInset, inset]);
}
