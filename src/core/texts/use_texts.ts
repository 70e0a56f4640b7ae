import { useProvider } from '../../platform/providers/react.tsx';
import { uiLocaleProvider } from './app_locale.ts';
import { lookupOrvyL10n, type OrvyL10n } from './orvy_l10n.ts';

/** All texts in the language of the app; the view redraws when it changes. */
export function useTexts(): OrvyL10n {
  return lookupOrvyL10n(useProvider(uiLocaleProvider));
}
