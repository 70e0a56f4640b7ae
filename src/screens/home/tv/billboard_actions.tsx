/*
 * Draws the billboard's buttons and passes presses on to its parent, without opening or changing
 * anything itself. Providers tell whether the title is being resolved and whether it is a
 * favourite, and the kind of title decides which buttons there are. The first button stays in
 * place across titles, so that the focus has somewhere to go when the one beside it vanishes.
 */
import info from '@material-symbols/svg-400/rounded/info.svg';
import play from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import add from '@material-symbols/svg-400/rounded/playlist_add.svg';
import added from '@material-symbols/svg-400/rounded/playlist_add_check.svg';
import episodes from '@material-symbols/svg-400/rounded/video_library-fill.svg';
import { useState } from 'react';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useHasBackend } from '../../../core/backend/use_has_backend.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ActionLabel } from '../../../orvy_design/controls/action_label.tsx';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { ElementFocusNode } from '../../../tv_focus/elements/element_focus_node.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import { isFavoriteProvider } from '../../../watch_state/toggle_favorite.ts';
import { homeResolvingItemProvider } from '../../titles/resolving_title.ts';
import { favoriteKeyOf } from '../../titles/use_toggle_favorite.ts';
import { entryPriorities } from './entry_priorities.ts';
import styles from './tv_billboard.module.css';

interface BillboardActionsProps {
  readonly title: TmdbListItem;
  /**
   * Called for a series as well, whose first button only looks different; what happens then is up
   * to the caller.
   */
  readonly onPlay: () => void;
  readonly onMoreInfo: () => void;
  readonly onFavorite: () => void;
}

/** A series plays from its page, so that this is all that a billboard offers for it. */
export function BillboardActions(props: BillboardActionsProps) {
  const { title, onPlay, onMoreInfo, onFavorite } = props;
  const { titles } = useTexts();
  // Some other title may be resolving, so the keys are compared. While it is this one, the first
  // button gets no handler and a second press doesn't start it again.
  const isBusy = useProvider(homeResolvingItemProvider, (key) => key === title.key);
  const isFavorite = useProvider(isFavoriteProvider(favoriteKeyOf(title)));
  const hasBackend = useHasBackend();
  const isSeries = title.mediaType === 'tv';
  // Made once and kept in state, because two places need the same node: the first button carries
  // it, and the info button names it as its successor. A new node at each render would break that
  // link.
  const [playNode] = useState(() => new ElementFocusNode('hero:play'));
  const button = { region: 'tv-page', borderRadius: radii.pill };
  return (
    <div className={styles.actions}>
      <TvFocusable
        {...button}
        label="hero:play"
        focusNode={playNode}
        isEntryPoint
        priority={entryPriorities.play}
        onSelect={isBusy ? undefined : onPlay}
      >
        <ActionLabel
          icon={isSeries ? episodes : play}
          label={isSeries ? titles.episodes : titles.play}
          isBusy={isBusy}
          isEmphasised
        />
      </TvFocusable>
      {!isSeries && (
        // When a series takes over, its "Episodes" opens the same page.
        <TvFocusable {...button} label="hero:info" successor={playNode} onSelect={onMoreInfo}>
          <ActionLabel icon={info} label={titles.moreInfo} />
        </TvFocusable>
      )}
      {hasBackend && (
        <TvFocusable
          {...button}
          label="hero:my-list"
          spokenName={isFavorite ? titles.removeFavorite : titles.addFavorite}
          onSelect={onFavorite}
        >
          <ActionLabel icon={isFavorite ? added : add} />
        </TvFocusable>
      )}
    </div>
  );
}
