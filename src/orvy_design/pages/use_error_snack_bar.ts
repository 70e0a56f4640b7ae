import { useCallback } from 'react';
import { describeErrorMessage } from '../../core/errors/describe_error.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useAppSnackBar } from '../notices/use_app_snack_bar.ts';
import { useIsShown } from './use_is_shown.ts';

/** `const showErrorSnackBar = useErrorSnackBar()`: says what went wrong, unless the view is gone by then. */
export function useErrorSnackBar(): (error: unknown) => void {
  const texts = useTexts();
  const showAppSnackBar = useAppSnackBar();
  const isShown = useIsShown();
  return useCallback(
    (error) => {
      if (isShown()) showAppSnackBar(describeErrorMessage(texts, error));
    },
    [texts, showAppSnackBar, isShown],
  );
}
