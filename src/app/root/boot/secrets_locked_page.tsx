/*
 * Shows a warning that the stored secrets can't be reached, with a single button to try again. The
 * page keeps no state and moves nowhere itself: the retry touches the session, and the boot state
 * that follows from it decides whether the page goes.
 */
import lock from '@material-symbols/svg-400/rounded/lock-fill.svg';
import refresh from '@material-symbols/svg-400/rounded/refresh.svg';
import { accountSessionProvider } from '../../../account/auth/account_session.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { PageNotice } from '../../routes/page_frame/page_notice.tsx';

/** Whoever is signed in would be a guest without it, and lose his sources. */
export function SecretsLockedPage() {
  const { common, pages } = useTexts();
  const providers = useProviders();
  return (
    <PageNotice
      tone="warning"
      icon={lock}
      title={pages.secretsLocked}
      message={pages.secretsLockedMessage}
      primaryAction={{
        label: common.retry,
        icon: refresh,
        focusId: 'boot:retry-secrets',
        // Has the session read anew; if that succeeds, the gate opens by itself.
        onPressed: () => providers.invalidate(accountSessionProvider),
      }}
    />
  );
}
