/*
 * Turns a failed load of a season's episodes into an error panel whose retry button asks the
 * season model to load them again.
 */
import tvOffIcon from '@material-symbols/svg-400/rounded/tv_off.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ErrorStatePanel } from '../../../orvy_design/state_panel/error_state_panel.tsx';
import type { SeasonModel } from './season_model.ts';

interface EpisodesFailureProps {
  readonly season: SeasonModel;
  /**
   * Passed on to the panel; the phone and desktop sections each give their own.
   */
  readonly retryKey: string;
}

export function EpisodesFailure({ season, retryKey }: EpisodesFailureProps) {
  const { episodes: texts } = useTexts();
  return (
    <ErrorStatePanel
      density="section"
      icon={tvOffIcon}
      title={texts.unavailable}
      error={season.episodes.error}
      retryKey={retryKey}
      onRetry={season.retry}
    />
  );
}
