/*
 * Draws the desktop live page while no live channel plays: a loader during a start, an invitation
 * on the first run, or a panel for a stopped, conflicting or failed playback. The kind of the idle
 * state decides, and contentOf turns the kinds other than firstRun into tone, texts and main
 * action. Nothing is stored here; presses go to the callbacks of the owner. Browsing is the main
 * action on the first run and a secondary one in the other panels.
 */
import conflictIcon from '@material-symbols/svg-400/rounded/devices.svg';
import errorIcon from '@material-symbols/svg-400/rounded/error.svg';
import browseIcon from '@material-symbols/svg-400/rounded/list.svg';
import firstRunIcon from '@material-symbols/svg-400/rounded/live_tv.svg';
import play from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import refresh from '@material-symbols/svg-400/rounded/refresh.svg';
import stoppedIcon from '@material-symbols/svg-400/rounded/stop_circle.svg';
import { describeError } from '../../../core/errors/describe_error.ts';
import type { OrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import {
  OrvyStatePanel,
  type OrvyStatePanelProps,
} from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import type { OrvyStateAction } from '../../../orvy_design/state_panel/state_actions.tsx';
import { conflictMessage, conflictTitle } from '../../../player/launch/playback_failure_panel.tsx';
import styles from './idle_panel.module.css';
import type { LiveTheaterIdle } from './live_theater_state.ts';

/**
 * The part that doesn't depend on the desktop: LiveTheater spreads the same three values into its
 * mobile layout too.
 */
export interface IdlePanelProps {
  readonly isBusy: boolean;
  readonly idle: LiveTheaterIdle;
  readonly onRetry: () => void;
}

interface DesktopIdlePanelProps extends IdlePanelProps {
  readonly onBrowse: () => void;
  readonly onResume: () => void;
}

/** Says why nothing plays, and what to do about it. */
export function DesktopIdlePanel(props: DesktopIdlePanelProps) {
  const { isBusy, idle, onBrowse } = props;
  const texts = useTexts();
  // Busy wins over idle, so the error or conflict of the last attempt isn't shown while the next
  // one is on its way.
  if (isBusy) {
    return (
      <div className={styles.loading}>
        <BrandLoader size="xl" />
      </div>
    );
  }
  // The button is the same in both panels except for its focusId, which tells the main action from
  // the secondary one.
  const browse = (focusId: string): OrvyStateAction => ({
    label: texts.live.browse,
    icon: browseIcon,
    focusId,
    onPressed: onBrowse,
  });
  return (
    <div className={styles.frame}>
      {idle.kind === 'firstRun' ? (
        <OrvyStatePanel
          density="page"
          tone="neutral"
          icon={firstRunIcon}
          title={texts.live.pickFirst}
          message={texts.live.pickFirstHint}
          primaryAction={browse('live:theater-browse')}
        />
      ) : (
        <OrvyStatePanel
          density="page"
          detailsLabel={texts.common.details}
          {...contentOf(texts, idle, props)}
          secondaryActions={[browse('live:theater-browse-secondary')]}
        />
      )}
    </div>
  );
}

/**
 * Accepts every kind but firstRun. The caller has branched on that kind before, which narrows idle
 * to the type asked for here.
 */
function contentOf(
  texts: OrvyL10n,
  idle: Exclude<LiveTheaterIdle, { kind: 'firstRun' }>,
  { onRetry, onResume }: DesktopIdlePanelProps,
): Pick<OrvyStatePanelProps, 'tone' | 'icon' | 'message' | 'details' | 'primaryAction'> & {
  /**
   * Stated apart from the picked props, so each case has to supply a plain string.
   */
  readonly title: string;
} {
  // Shared by conflict and error, where the same attempt can be made again; a stopped channel
  // offers to resume instead.
  const retry: OrvyStateAction = {
    label: texts.common.retry,
    icon: refresh,
    focusId: 'live:theater-retry',
    onPressed: onRetry,
  };
  // There is no default on purpose of the types: with a return in each case, a new kind of idle
  // state without a case fails the type check.
  switch (idle.kind) {
    case 'stopped':
      return {
        tone: 'neutral',
        icon: stoppedIcon,
        title: texts.live.stopped,
        primaryAction: {
          label: texts.live.resume,
          icon: play,
          focusId: 'live:theater-resume',
          onPressed: onResume,
        },
      };
    // Both texts depend on the error that the idle state carries, and come from the same helpers
    // as the player's failure panel.
    case 'conflict':
      return {
        tone: 'warning',
        icon: conflictIcon,
        title: conflictTitle(texts, idle.error),
        message: conflictMessage(texts, idle.error),
        primaryAction: retry,
      };
    case 'error': {
      // The readable part becomes the message, while the detail goes into the section that the
      // panel labels with detailsLabel.
      const { message, detail } = describeError(texts, idle.error);
      return {
        tone: 'error',
        icon: errorIcon,
        title: texts.player.unavailable,
        message,
        details: detail,
        primaryAction: retry,
      };
    }
  }
}
