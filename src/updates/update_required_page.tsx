import refresh from '@material-symbols/svg-400/rounded/refresh.svg';
import { hostProvider } from '../core/environment/host_provider.ts';
import { useTexts } from '../core/texts/use_texts.ts';
import { AnimatedPageBackdrop } from '../orvy_design/backdrop/animated_page_backdrop.tsx';
import { BrandTitle } from '../orvy_design/brand/brand_title.tsx';
import { FilledButton, OutlinedButton } from '../orvy_design/controls/button.tsx';
import { AppNoticeCard } from '../orvy_design/notices/app_notice_card.tsx';
import { useProvider, useProviders } from '../platform/providers/react.tsx';
import { useFocusWithoutShell } from '../tv_focus/scope/use_focus_without_shell.ts';
import { appUpdateControllerProvider, NOTHING_KNOWN } from './app_update_controller.ts';
import type { AppUpdateInstallPhase } from './app_update_installer.ts';
import { ReleaseNotes } from './release_notes.tsx';
import styles from './update_required_page.module.css';
import { useUpdateProgress } from './use_update_progress.ts';

/** Stands before the app until a newer version has taken its place. */
export function UpdateRequiredPage() {
  const { updates } = useTexts();
  const { checkResult, installation } =
    useProvider(appUpdateControllerProvider).value ?? NOTHING_KNOWN;
  useFocusWithoutShell();
  const manifest = checkResult?.manifest;
  return (
    <AnimatedPageBackdrop>
      <main className={styles.page}>
        <header className={styles.heading}>
          <BrandTitle height={40} tone="color" />
          <h1>{manifest ? updates.required : updates.upToDate}</h1>
          {manifest && <p>{updates.requiredMessage(manifest.version)}</p>}
        </header>
        <section className={styles.card}>
          {manifest && (
            <>
              <h2>{updates.whatIsNew}</h2>
              <ReleaseNotes manifest={manifest} />
            </>
          )}
          <Progress phase={installation.phase} />
          <Actions phase={installation.phase} />
        </section>
      </main>
    </AnimatedPageBackdrop>
  );
}

function Progress({ phase }: { phase: AppUpdateInstallPhase }) {
  const { updates } = useTexts();
  const progress = useUpdateProgress();
  if (progress) return <AppNoticeCard isBusy label={progress.label} progress={progress.fraction} />;
  if (phase === 'failed') return <p role="alert">{updates.failedMessage}</p>;
  if (phase === 'waitingUserAction') return <p role="status">{updates.goOnOutside}</p>;
  return null;
}

/** A remote has no other way out: no back key leads through a gate. */
function Actions({ phase }: { phase: AppUpdateInstallPhase }) {
  const { common, shell, updates } = useTexts();
  const providers = useProviders();
  const start = () => void providers.read(appUpdateControllerProvider.notifier).startUpdate();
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
      <OutlinedButton onPressed={() => void providers.read(hostProvider).window.close()}>
        {shell.quit}
      </OutlinedButton>
    </div>
  );
}
