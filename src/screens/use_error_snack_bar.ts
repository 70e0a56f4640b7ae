/*
 * Shows a failure as a short notice, but only while the calling component is mounted.
 */
import { useCallback, useEffect, useRef } from 'react';
import { describeErrorMessage } from '../core/errors/describe_error.ts';
import { useTexts } from '../core/texts/use_texts.ts';
import { useAppSnackBar } from '../orvy_design/notices/use_app_snack_bar.ts';

/** `const showErrorSnackBar = useErrorSnackBar()`: says what went wrong, unless the view is gone by then. */
export function useErrorSnackBar(): (error: unknown) => void {
  const texts = useTexts();
  const showAppSnackBar = useAppSnackBar();
  // A ref, so that a callback handed to a slow request earlier still sees the present value.
  const isShown = useRef(false);
  useEffect(() => {
    // Set here and not just once at the start, because React may run an effect again after its
    // cleanup.
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return useCallback(
    (error) => {
      if (isShown.current) showAppSnackBar(describeErrorMessage(texts, error));
    },
    [texts, showAppSnackBar],
  );
}
