/*
 * Shows that the settings couldn't be loaded, with a general message, the given error text as
 * details and a button to try again. The page doesn't follow the outcome itself; the boot state
 * does.
 */
import refresh from '@material-symbols/svg-400/rounded/refresh.svg';
import settingsAlert from '@material-symbols/svg-400/rounded/settings_alert-fill.svg';
import { detailText } from '../../../core/errors/error_text.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { PageNotice } from '../../routes/page_frame/page_notice.tsx';

/** Without settings the app can't even tell its language for sure: it tries again. */
export function SettingsLoadErrorPage({ errorText }: { errorText: string }) {
  const { common, errors, pages } = useTexts();
  const providers = useProviders();
  return (
    <PageNotice
      tone="error"
      icon={settingsAlert}
      title={pages.settingsNotLoaded}
      message={errors.somethingWentWrong}
      details={detailText(errorText)}
      primaryAction={{
        label: common.retry,
        icon: refresh,
        focusId: 'boot:retry-settings',
        // While the new load runs without settings, the boot state is 'loading', so this page
        // gives way to the loader and returns if the load fails again.
        onPressed: () => providers.invalidate(appSettingsProvider),
      }}
    />
  );
}
