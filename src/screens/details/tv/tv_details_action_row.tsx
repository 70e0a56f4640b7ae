/*
 * Lays out what can be done with a title on a TV: the play button that is handed in, the sources,
 * and up to three pills for the favourite, watching again and clearing the progress. A pill is
 * there only if its callback is, so the rules for what is possible stay with whoever fills the
 * actions. The focus ids are fixed and do not change with the language of the texts.
 */
import favoriteIcon from '@material-symbols/svg-400/rounded/favorite-fill.svg';
import notFavoriteIcon from '@material-symbols/svg-400/rounded/favorite.svg';
import clearIcon from '@material-symbols/svg-400/rounded/history_toggle_off.svg';
import replayIcon from '@material-symbols/svg-400/rounded/replay.svg';
import sourcesIcon from '@material-symbols/svg-400/rounded/video_library.svg';
import type { ReactNode } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ActionLabel } from '../../../orvy_design/controls/action_label.tsx';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import type { DetailsActions } from '../details_model.ts';
import styles from './tv_details.module.css';

interface TvDetailsActionRowProps {
  /**
   * Comes ready made, so the row need not know what playing involves for this title.
   */
  readonly playButton: ReactNode;
  readonly actions: DetailsActions;
}

/**
 * An action that is missing takes its pill out of the row instead of disabling it. With nothing
 * but showSources given, the row is the play button and the sources.
 */
export function TvDetailsActionRow({ playButton, actions }: TvDetailsActionRowProps) {
  const { candidates, titles, details, progress } = useTexts();
  const { isFavorite, watchAgain, clearProgress } = actions;
  return (
    <div className={styles.actions}>
      {playButton}
      <TvFocusable
        region="tv-page"
        label="detail:sources"
        borderRadius={radii.pill}
        onSelect={actions.showSources}
      >
        <ActionLabel icon={sourcesIcon} label={candidates.whereToWatch} />
      </TvFocusable>
      {actions.toggleFavorite && (
        <TvDetailsActionPill
          focusId="detail:favorite"
          icon={isFavorite ? favoriteIcon : notFavoriteIcon}
          text={isFavorite ? titles.removeFavorite : titles.addFavorite}
          isActive={isFavorite}
          onPressed={actions.toggleFavorite}
        />
      )}
      {watchAgain && (
        <TvDetailsActionPill
          focusId="detail:restart"
          icon={replayIcon}
          text={details.watchAgain}
          onPressed={watchAgain}
        />
      )}
      {clearProgress && (
        <TvDetailsActionPill
          focusId="detail:clearProgress"
          icon={clearIcon}
          text={progress.clear}
          onPressed={clearProgress}
        />
      )}
    </div>
  );
}

interface TvDetailsActionPillProps {
  readonly icon: string;
  /** Shown while the focus rests on it. */
  readonly text: string;
  readonly onPressed: () => void;
  /**
   * Left out by actions that are not switched on and off; it then counts as false and the icon is
   * not emphasised.
   */
  readonly isActive?: boolean;
  /**
   * Becomes the label of the focusable, so each pill in the row needs one of its own.
   */
  readonly focusId: string;
}

/**
 * The button itself shows only an icon, so a screen reader gets its name from spokenName. The
 * caption holds the same words and is hidden from it, or they would be read twice.
 */
function TvDetailsActionPill(props: TvDetailsActionPillProps) {
  const { icon, text, onPressed, isActive = false, focusId } = props;
  return (
    <div className={styles.pill}>
      <TvFocusable
        region="tv-page"
        label={focusId}
        spokenName={text}
        borderRadius={radii.pill}
        onSelect={onPressed}
      >
        <ActionLabel icon={icon} isEmphasised={isActive} />
      </TvFocusable>
      <span className={styles.caption} aria-hidden>
        {text}
      </span>
    </div>
  );
}
