/*
 * Shows the address and the code of a pending PIN, with the time it has left and a button that
 * gives it up. The countdown is for the eye alone: at zero it stays at "00:00", and ending or
 * cancelling the PIN is left to the connection notifier. Clock and timer come from providers, so a
 * test can move both together.
 */
import { useCallback, useEffect, useState } from 'react';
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

const SECOND_MS = 1000;

/** What somebody types at Simkl, for as long as it is good. */
export function SimklPinPanel({ pin }: { pin: SimklPinPending }) {
  const { simkl: texts, common } = useTexts();
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  const remainingS = useSecondsUntil(pin.expiresAt);
  // The host is read on the press and not while rendering. If opening fails, a notice says so, and
  // the address stays on the screen to be typed elsewhere.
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

/**
 * Measures the distance to the end anew on each tick instead of subtracting one, so ticks that
 * come late or not at all add up to no error.
 */
function useSecondsUntil(end: Date): number {
  const startTimer = useProvider(timerProvider);
  const now = useProvider(clockProvider);
  const left = useCallback(
    () => Math.max(0, Math.round((end.getTime() - now().getTime()) / SECOND_MS)),
    [end, now],
  );
  const [seconds, setSeconds] = useState(left);
  // What repeatEvery returns goes to React as the cleanup of the effect. Another end gives another
  // left, which starts the repetition afresh.
  useEffect(() => repeatEvery(startTimer, SECOND_MS, () => setSeconds(left())), [startTimer, left]);
  return seconds;
}

/** "01:05" */
function minutesAndSeconds(seconds: number): string {
  // 65 gives [1, 5] and so "01:05". Minutes don't turn into hours: 3600 gives "60:00". It counts
  // on whole seconds that are not negative, as useSecondsUntil delivers them.
  const parts = [Math.floor(seconds / 60), seconds % 60];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}
