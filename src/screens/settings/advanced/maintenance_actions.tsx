/*
 * Offers to rebuild the catalogue or to reset the local data, each behind a question. A row
 * describes its job as one object, and the hook below asks, runs the job and turns its outcome
 * into a notice. The shared notifier tells that some job is running, while state kept here tells
 * which of the two was started from this card.
 */
import reset from '@material-symbols/svg-400/rounded/delete_sweep.svg';
import rebuild from '@material-symbols/svg-400/rounded/manage_search.svg';
import { useState } from 'react';
import {
  type MaintenanceOutcome,
  maintenanceProvider,
} from '../../../account/maintenance/maintenance_notifier.ts';
import { signedInSessionProvider } from '../../../core/session/account_session.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { askToConfirm } from '../../../orvy_design/dialogs/show_dialog.tsx';
import { useAppSnackBar } from '../../../orvy_design/notices/use_app_snack_bar.ts';
import { ActionRow } from '../../../orvy_design/rows/action_row.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';

/**
 * All that is needed to ask about one job, run it and report on it, so that both jobs can share
 * the same steps.
 */
interface Maintenance {
  readonly question: string;
  readonly message: string;
  readonly confirmLabel: string;
  /**
   * Called only after people have agreed. A failure is told by the outcome, which is looked up
   * among the texts.
   */
  readonly run: () => Promise<MaintenanceOutcome>;
  /** What people read of each outcome. */
  readonly doneText: string;
  /**
   * Needed only where being offline makes a difference to what was done; left out, doneText is
   * shown for that outcome too.
   */
  readonly offlineText?: string;
}

/** Ways out when what this device keeps is damaged. */
export function MaintenanceActions() {
  const { settings: words } = useTexts();
  const isBusy = useProvider(maintenanceProvider);
  // No session value counts as a guest. It changes only the wording here: the same reset runs for
  // guests and for people with an account.
  const isGuest = useProvider(signedInSessionProvider, ({ value }) => value === undefined);
  const providers = useProviders();
  // Each row is busy unless the other one is known to be running. After a tap on rebuild, running
  // is "rebuild" and only that row is busy. If a job was already under way when this card was
  // mounted, running is undefined and both rows show as busy.
  const { running, start } = useMaintenance();
  const notifier = providers.read(maintenanceProvider.notifier);
  return (
    <SectionCard title={words.maintenance}>
      <ActionRow
        label="maintenance:rebuild"
        icon={rebuild}
        title={words.rebuild}
        subtitle={words.rebuildDetail}
        isBusy={isBusy && running !== 'reset'}
        hasDivider
        onTap={() =>
          start('rebuild', {
            question: words.rebuildQuestion,
            message: words.rebuildMessage,
            confirmLabel: words.rebuildConfirm,
            run: () => notifier.rebuildCatalogue(),
            doneText: words.rebuildDone,
          })
        }
      />
      <ActionRow
        label="maintenance:reset"
        icon={reset}
        isDestructive
        title={words.resetLocalData}
        subtitle={isGuest ? words.resetGuestDataDetail : words.resetLocalDataDetail}
        isBusy={isBusy && running !== 'rebuild'}
        onTap={() =>
          start('reset', {
            question: words.resetQuestion,
            message: isGuest ? words.resetGuestMessage : words.resetMessage,
            confirmLabel: words.reset,
            run: () => notifier.resetLocalData(),
            doneText: isGuest ? words.resetGuestDone : words.resetDone,
            offlineText: words.resetOffline,
          })
        }
      />
    </SectionCard>
  );
}

/**
 * Keeps the name of the running job and returns a start function for the rows. Start returns
 * nothing, since the outcome is reported by the notice and not to the caller.
 */
function useMaintenance() {
  const { settings: words } = useTexts();
  const router = useRouter();
  const showAppSnackBar = useAppSnackBar();
  const [running, setRunning] = useState<'reset' | 'rebuild'>();
  const run = async (name: 'reset' | 'rebuild', work: Maintenance): Promise<void> => {
    // The offline text takes the done text as its default, so the lookup further down has a text
    // for each outcome.
    const { question: title, message, confirmLabel, doneText, offlineText = doneText } = work;
    // Whoever declines or closes the question leaves here, before the job is marked as running and
    // before anything has been touched.
    if (!(await askToConfirm(router, { title, message, confirmLabel, tone: 'destructive' })))
      return;
    // Set only after the answer, so the row does not look busy while the question is open.
    setRunning(name);
    const outcome = await work.run();
    setRunning(undefined);
    // The keys are the possible outcomes, so a new outcome needs a text here as well.
    const texts = { success: doneText, offline: offlineText, failed: words.maintenanceFailed };
    showAppSnackBar(texts[outcome]);
  };
  return {
    running,
    start: (name: 'reset' | 'rebuild', work: Maintenance) => void run(name, work),
  };
}
