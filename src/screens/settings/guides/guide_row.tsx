/*
 * Shows one guide with a switch, a line about its state and the controls to move or remove it, and
 * adds a row to try again after a failure. The state line is worked out from the guide's setting,
 * the refreshes under way, recorded failures and the stored status. Switching and removing go to
 * the caller through callbacks, while trying again goes straight to the refresh coordinator.
 */
import close from '@material-symbols/svg-400/rounded/close.svg';
import refresh from '@material-symbols/svg-400/rounded/refresh.svg';
import type { ReactNode } from 'react';
import { minuteClockProvider } from '../../../core/environment/minute_clock.ts';
import { sourceErrorMessage } from '../../../core/errors/source_error_message.ts';
import type { EpgGuide } from '../../../core/settings/epg_guide.ts';
import { timeAgo } from '../../../core/texts/time_ago.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { guideRefreshCoordinatorProvider } from '../../../indexing/guides/guide_refresh_coordinator.ts';
import {
  guideRefreshingProvider,
  guideRefreshStatesProvider,
} from '../../../indexing/guides/guide_refresh_states.ts';
import { guideStatusesProvider } from '../../../live/epg/guide_providers.ts';
import { IconButton } from '../../../orvy_design/controls/icon_button.tsx';
import { useErrorSnackBar } from '../../../orvy_design/pages/use_error_snack_bar.ts';
import { ActionRow } from '../../../orvy_design/rows/action_row.tsx';
import { RowWithControls } from '../../../orvy_design/rows/row_with_controls.tsx';
import { ToggleRow } from '../../../orvy_design/rows/toggle_row.tsx';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import styles from './guide_row.module.css';

interface GuideRowProps {
  readonly guide: EpgGuide;
  /**
   * Passed in and not read from the guide; it also names the guide in the label of the remove
   * button.
   */
  readonly name: string;
  /**
   * Ready-made controls for moving the row, placed after the remove button.
   */
  readonly mover: ReactNode;
  /** Whether some guides have a button more. */
  readonly hasRemovable: boolean;
  /**
   * The row does not change the guide itself: the switch shows the guide's own setting, so it
   * moves for good only when the caller passes a changed guide.
   */
  readonly onEnabled: (enabled: boolean) => void;
  readonly onRemoved: () => void;
}

/** One guide: how old it is, how much it knows, and what went wrong. */
export function GuideRow(props: GuideRowProps) {
  const { guide, name, mover, hasRemovable, onEnabled, onRemoved } = props;
  const { common } = useTexts();
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  const { text, hasFailed } = useGuideState(guide);
  // A rejected refresh shows in the snack bar. The line in the row does not wait for this promise;
  // it follows the refresh providers.
  const retry = () =>
    void providers
      .read(guideRefreshCoordinatorProvider)
      .refreshGuide(guide.id, { force: true })
      .catch(showErrorSnackBar);
  // Only custom guides can be removed. If there are any, the others get an empty space where that
  // button would be, which keeps the movers in line. After a failure the divider moves to the row
  // for trying again, so that no line separates it from its guide.
  return (
    <>
      <RowWithControls
        hasDivider={!hasFailed}
        controls={
          <>
            {guide.kind === 'custom' ? (
              <IconButton
                icon={close}
                iconSize={20}
                label={common.remove(name)}
                onPressed={onRemoved}
              />
            ) : (
              hasRemovable && <span className={styles.noButton} />
            )}
            {mover}
          </>
        }
      >
        <ToggleRow
          label={`guide:${guide.id}`}
          title={name}
          subtitle={text}
          value={guide.enabled}
          onChanged={onEnabled}
        />
      </RowWithControls>
      {hasFailed && (
        <ActionRow
          label={`guide:retry:${guide.id}`}
          icon={refresh}
          title={common.retry}
          onTap={retry}
          hasDivider
        />
      )}
    </>
  );
}

/**
 * Picks one text from several sources, and the first that applies wins: switched off, refreshing,
 * failed, never downloaded, and last the channel count with its age. All hooks run before the
 * first return, whichever case it is.
 */
function useGuideState({ id, enabled }: EpgGuide): { text: string; hasFailed: boolean } {
  const texts = useTexts();
  const { guides: words } = texts;
  // This and the next two selectors pick out what concerns this one guide from state shared by all
  // guides.
  const isRefreshing = useProvider(guideRefreshingProvider, (ids) => ids.has(id));
  const failure = useProvider(guideRefreshStatesProvider, (states) => states.get(id));
  const status = useProvider(guideStatusesProvider, ({ value }) =>
    value?.find(({ guideId }) => guideId === id),
  );
  const { value: now } = useProvider(minuteClockProvider);
  // Comes first, so a guide that is off shows no old failure and offers no retry.
  if (!enabled) return { text: words.guideOff, hasFailed: false };
  // Ahead of the failure, so during a new attempt the old error and the row for trying again are
  // gone even if the failure is still on record.
  if (isRefreshing) return { text: words.guideRefreshing, hasFailed: false };
  // Either record is enough. Only the one from the refresh carries an error code; where no message
  // comes of it, the general text is shown.
  if (failure || status?.state === 'error') {
    const text = sourceErrorMessage(texts, failure?.errorCode) ?? words.guideFailed;
    return { text, hasFailed: true };
  }
  // A guide without a status gives an empty object here and so counts as not downloaded. A status
  // with a date but no channel count reads as zero channels.
  const { updatedAt, channelCount = 0 } = status ?? {};
  if (!updatedAt) return { text: words.guideNotDownloaded, hasFailed: false };
  // Without a clock value yet, the guide's own date stands in for now and the age is zero.
  const age = timeAgo(updatedAt, now ?? updatedAt, texts);
  return { text: words.guideStatus(channelCount, age), hasFailed: false };
}
