/*
 * Turns the state of the live page into what fills the empty picture area of a phone: a loader, an
 * invitation to pick a channel, or a failure with a retry. Being busy comes first, so an old
 * failure disappears as soon as a new start begins.
 */
import conflictIcon from '@material-symbols/svg-400/rounded/devices.svg';
import errorIcon from '@material-symbols/svg-400/rounded/error.svg';
import pickIcon from '@material-symbols/svg-400/rounded/live_tv.svg';
import refresh from '@material-symbols/svg-400/rounded/refresh.svg';
import { describeErrorMessage } from '../../../core/errors/describe_error.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { conflictMessage, conflictTitle } from '../../../player/launch/playback_failure_panel.tsx';
import type { IdlePanelProps } from './desktop_idle_panel.tsx';
import styles from './idle_panel.module.css';

/** Stands where the picture will be: the channels are below it. */
export function MobileIdlePanel({ isBusy, idle, onRetry }: IdlePanelProps) {
  const texts = useTexts();
  if (isBusy) {
    return (
      <div className={styles.loading}>
        <BrandLoader size="lg" />
      </div>
    );
  }
  // Both reasons carry no error and have to be handled before the code below reads `idle.error`.
  // There is no button, since the list to pick from is already on the page.
  if (idle.kind === 'firstRun' || idle.kind === 'stopped') {
    return (
      <OrvyStatePanel
        density="compact"
        tone="neutral"
        icon={pickIcon}
        title={texts.live.pick}
        message={texts.live.pickHint}
      />
    );
  }
  // Kept in a constant that also narrows the type: where it is true, `idle.error` is a playback
  // conflict and fits the conflict texts. A conflict is shown as a warning with its own title,
  // another failure as an error.
  const isConflict = idle.kind === 'conflict';
  return (
    <OrvyStatePanel
      density="compact"
      tone={isConflict ? 'warning' : 'error'}
      icon={isConflict ? conflictIcon : errorIcon}
      title={isConflict ? conflictTitle(texts, idle.error) : texts.player.unavailable}
      message={
        isConflict ? conflictMessage(texts, idle.error) : describeErrorMessage(texts, idle.error)
      }
      primaryAction={{
        label: texts.common.retry,
        icon: refresh,
        focusId: 'live:theater-retry',
        onPressed: onRetry,
      }}
    />
  );
}
