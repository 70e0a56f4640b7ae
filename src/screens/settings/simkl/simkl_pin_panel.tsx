import { useEffect, useState } from 'react';
import { simklConnectionProvider } from '../../../account/simkl/simkl_connection_notifier.ts';
import type { SimklPinPending } from '../../../account/simkl/simkl_connection_state.ts';
import { clockProvider } from '../../../core/environment/clock.ts';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import { repeatEvery } from '../../../core/environment/repeat_every.ts';
import { timerProvider } from '../../../core/environment/timer.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { TextButton } from '../../../orvy_design/controls/button.tsx';
import { useErrorSnackBar } from '../../../orvy_design/pages/use_error_snack_bar.ts';
import { ProgressCircle } from '../../../orvy_design/progress/progress_circle.tsx';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { TvPageFocusable } from '../../../tv_focus/tv_page_focusable.tsx';
import { CopiedCode } from './copied_code.tsx';
import styles from './simkl_pin_panel.module.css';

const POLL_EVERY_S = 5;
const SECOND_MS = 1000;

/** What somebody types at Simkl, for as long as it is good. */
export function SimklPinPanel({ pin }: { pin: SimklPinPending }) {
  const { simkl: texts, common } = useTexts();
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  const remainingS = useConfirmation(pin);
  const open = () => {
    const { device } = providers.read(hostProvider);
    device.openOutside(pin.verificationUrl).catch(showErrorSnackBar);
  };
  return (
    <div className={styles.panel}>
      <h2>{texts.pinTitle}</h2>
      <div className={styles.step}>
        <span>{texts.goTo}</span>
        <TvPageFocusable label="simkl:link" borderRadius={8} onSelect={open}>
          <span className={styles.link}>{pin.verificationUrl}</span>
        </TvPageFocusable>
      </div>
      <div className={styles.step}>
        <span>{texts.enterCode}</span>
        <CopiedCode code={pin.userCode} />
      </div>
      <div className={styles.waiting}>
        <ProgressCircle size={16} />
        <span>{texts.waiting(minutesAndSeconds(remainingS))}</span>
        <TextButton
          className={styles.cancel}
          onPressed={() => providers.read(simklConnectionProvider.notifier).cancelPin()}
        >
          {common.cancel}
        </TextButton>
      </div>
    </div>
  );
}

/** Asks again and again whether the PIN was typed, and gives it up in the end. Answers the seconds left. */
function useConfirmation({ userCode, expiresAt }: SimklPinPending): number {
  const providers = useProviders();
  const now = useProvider(clockProvider);
  const [remainingS, setRemainingS] = useState(() => secondsUntil(expiresAt, now()));
  useEffect(() => {
    const link = providers.read(simklConnectionProvider.notifier);
    let askedAtS = secondsUntil(expiresAt, now());
    const stop = repeatEvery(providers.read(timerProvider), SECOND_MS, () => {
      const seconds = secondsUntil(expiresAt, now());
      setRemainingS(seconds);
      if (seconds === 0) {
        stop();
        void link.endPin(userCode);
      } else if (askedAtS - seconds >= POLL_EVERY_S) {
        askedAtS = seconds;
        void link.pollPin(userCode);
      }
    });
    return stop;
  }, [providers, userCode, expiresAt, now]);
  return remainingS;
}

function secondsUntil(end: Date, now: Date): number {
  return Math.max(0, Math.round((end.getTime() - now.getTime()) / SECOND_MS));
}

/** "01:05" */
function minutesAndSeconds(seconds: number): string {
  const parts = [Math.floor(seconds / 60), seconds % 60];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}
