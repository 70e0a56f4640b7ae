/*
 * Builds the Simkl page from the state of the connection: a circle until there is one, then the
 * connection card, and the features and transfers while linked. The cards run their work through
 * one shared attempt, so whatever fails ends up in a single message below them. Beside that, a
 * hook watches the same state and opens the greeting after a new link.
 */
import { useEffect } from 'react';
import { simklApiProvider } from '../../../account/simkl/simkl_api.ts';
import { simklConnectionProvider } from '../../../account/simkl/simkl_connection_notifier.ts';
import type { SimklConnectionState } from '../../../account/simkl/simkl_connection_state.ts';
import { describeErrorMessage } from '../../../core/errors/describe_error.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { showDialog } from '../../../orvy_design/dialogs/show_dialog.tsx';
import { ProgressCircle } from '../../../orvy_design/progress/progress_circle.tsx';
import { useAfterNextFrame } from '../../../platform/frames/use_after_next_frame.ts';
import { useIsTopPage, useRouter } from '../../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { revealInPage } from '../../../tv_focus/reveal/reveal.ts';
import { SimklConnectionCard } from './simkl_connection_card.tsx';
import { SimklFeaturesCard } from './simkl_features_card.tsx';
import { SimklOnboardingSheet } from './simkl_onboarding_sheet.tsx';
import styles from './simkl_settings.module.css';
import { SimklSyncCard } from './simkl_sync_card.tsx';
import { useAttempt } from './use_attempt.ts';

/** How the link with Simkl stands, and all that can be done with it. */
export function SimklSettingsView() {
  const texts = useTexts();
  // Selects the value alone. It is undefined as long as there is no state to show, which the
  // circle below stands for.
  const state = useProvider(simklConnectionProvider, ({ value }) => value);
  const { attempt, error } = useAttempt();
  useOnboardingSheet(state);
  if (!state) {
    return (
      <div className={styles.loading}>
        <ProgressCircle size={32} />
      </div>
    );
  }
  return (
    <>
      <SimklConnectionCard state={state} attempt={attempt} />
      {state.kind === 'connected' && (
        <>
          <SimklFeaturesCard connection={state.connection} attempt={attempt} />
          <SimklSyncCard lastSyncAt={state.connection.lastSyncAt} attempt={attempt} />
        </>
      )}
      {error !== undefined && (
        <p ref={bringIntoView} role="alert" className={styles.error}>
          {describeErrorMessage(texts, error)}
        </p>
      )}
    </>
  );
}

/** The row that was pressed may be far above. */
function bringIntoView(element: HTMLElement | null): void {
  // React calls this with the element when the message appears and with null when it goes. As a
  // function outside the component it stays the same between renders; one written inline would
  // scroll the page again with each of them.
  if (element) revealInPage(element);
}

/** Greets whoever has just connected Simkl with a PIN, once they look at this page. */
function useOnboardingSheet(state: SimklConnectionState | undefined): void {
  const providers = useProviders();
  const router = useRouter();
  const later = useAfterNextFrame();
  const isTop = useIsTopPage();
  useEffect(() => {
    // Being on top is checked before the notifier is asked. If a film covers the page when the
    // link is made, the effect stops here and runs again once isTop changes, so the greeting is
    // put off and not lost.
    if (state?.kind !== 'connected' || !isTop) return;
    if (!providers.read(simklConnectionProvider.notifier).takeJustConnected()) return;
    const api = providers.read(simklApiProvider);
    // By then a row of the page has the remote's focus, and gets it back afterwards.
    later(() => {
      // Nobody waits for the dialog to end. Its close function becomes onClose of the sheet.
      void showDialog(router, (close) => <SimklOnboardingSheet api={api} onClose={close} />);
    });
  }, [state, isTop, providers, router, later]);
}
