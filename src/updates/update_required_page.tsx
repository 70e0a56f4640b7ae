/*
 * Shows a required update with its notes, its progress and the buttons that fit the phase. A press
 * calls startUpdate on the controller, whose progress comes back through the provider and draws
 * the page again. The first start from 'idle' does not happen here: in that phase the page offers
 * nothing but to quit.
 */
import refresh from '@material-symbols/svg-400/rounded/refresh.svg';
import { quitApp } from '../core/notifications/quit_app.ts';
import { useTexts } from '../core/texts/use_texts.ts';
import { FilledButton, OutlinedButton } from '../orvy_design/controls/button.tsx';
import { AppNoticeCard } from '../orvy_design/notices/app_notice_card.tsx';
import { StepScaffold } from '../orvy_design/pages/step_scaffold.tsx';
import { ScrollingText } from '../orvy_design/text/scrolling_text.tsx';
import { useProvider, useProviders } from '../platform/providers/react.tsx';
import { appUpdateControllerProvider, NOTHING_KNOWN } from './app_update_controller.ts';
import type { AppUpdateInstallPhase } from './app_update_installer.ts';
import styles from './update_required_page.module.css';
import { useUpdateProgress } from './use_update_progress.ts';

/** Stands before the app until a newer version has taken its place. */
export function UpdateRequiredPage() {
  const { updates, localeName } = useTexts();
  const { checkResult, installation } =
    useProvider(appUpdateControllerProvider).value ?? NOTHING_KNOWN;
  // The service adds a manifest only when there is an update. If a later check finds none, the
  // title changes to up to date and the notes disappear.
  const manifest = checkResult?.manifest;
  return (
    <StepScaffold
      title={manifest ? updates.required : updates.upToDate}
      message={manifest && updates.requiredMessage(manifest.version)}
    >
      <div className={styles.content}>
        {manifest && (
          <>
            <h2>{updates.whatIsNew}</h2>
            <ScrollingText className={styles.notes}>{manifest.notes[localeName]}</ScrollingText>
          </>
        )}
        <Progress phase={installation.phase} />
        <Actions phase={installation.phase} />
      </div>
    </StepScaffold>
  );
}

function Progress({ phase }: { phase: AppUpdateInstallPhase }) {
  const { updates } = useTexts();
  const progress = useUpdateProgress();
  // Phases under way come first. The hook gives undefined for the rest, of which 'failed' and
  // 'waitingUserAction' have their own text, while 'idle' and 'completed' show nothing.
  if (progress) return <AppNoticeCard isBusy label={progress.label} progress={progress.fraction} />;
  if (phase === 'failed') return <p role="alert">{updates.failedMessage}</p>;
  if (phase === 'waitingUserAction') return <p role="status">{updates.goOnOutside}</p>;
  return null;
}

/** A remote has no other way out: no back key leads through a gate. */
function Actions({ phase }: { phase: AppUpdateInstallPhase }) {
  const { common, shell, updates } = useTexts();
  const providers = useProviders();
  // Two quick presses begin one installation: the first tells 'preparing' before it waits for
  // anything, and startUpdate returns early while one is under way. It also turns a failed
  // installation into the 'failed' phase, so the promise can be dropped.
  const start = () => void providers.read(appUpdateControllerProvider.notifier).startUpdate();
  // Each of the first two buttons is mounted when its phase begins, and autoFocus takes effect on
  // mounting, so a remote can press it right away.
  return (
    <div className={styles.actions}>
      {phase === 'failed' && (
        <FilledButton autoFocus icon={refresh} onPressed={start}>
          {common.retry}
        </FilledButton>
      )}
      {phase === 'waitingUserAction' && (
        <FilledButton autoFocus onPressed={start}>
          {updates.openAgain}
        </FilledButton>
      )}
      <OutlinedButton onPressed={() => void quitApp(providers)}>{shell.quit}</OutlinedButton>
    </div>
  );
}
