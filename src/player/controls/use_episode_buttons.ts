/*
 * Describes the buttons that lead from one episode to another, for a caller to draw. Each entry
 * joins a focus key, icon and label with the work that a press starts in the player's episodes.
 */
import nextIcon from '@material-symbols/svg-400/rounded/skip_next-fill.svg';
import previousIcon from '@material-symbols/svg-400/rounded/skip_previous-fill.svg';
import episodesIcon from '@material-symbols/svg-400/rounded/video_library-fill.svg';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import type { LayerProps } from '../scaffold/layer_props.ts';
import { usePlayerView } from '../scaffold/use_player_view.ts';

/** From an episode to others, one way at a time; none for anything else. */
export function useEpisodeButtons({ player, inputs }: LayerProps) {
  const { identity } = usePlayerView(player, 'request');
  const isBusy = usePlayerView(player, 'isNavigationBusy');
  const texts = lookupOrvyL10n(inputs.interfaceLanguage).playerControls;
  const { episodes } = player;
  // Stands after the hooks, which must run at every render. A request without an identity gives no
  // buttons either.
  if (identity?.mediaType !== 'episode') return [];
  // While a navigation runs there is no handler, so a second press cannot start another. The
  // picker is blocked too, though it never shows as busy.
  const unlessBusy = (work: () => Promise<void>) => (isBusy ? undefined : () => void work());
  return [
    {
      focusKey: 'player:prev-episode',
      icon: previousIcon,
      label: texts.previousEpisode,
      isBusy,
      onPressed: unlessBusy(() => episodes.playPreviousEpisode()),
    },
    {
      focusKey: 'player:next-episode',
      icon: nextIcon,
      label: texts.nextEpisode,
      isBusy,
      onPressed: unlessBusy(() => episodes.playNextEpisode()),
    },
    {
      focusKey: 'player:episode-picker',
      icon: episodesIcon,
      label: texts.episodes,
      isBusy: false,
      onPressed: unlessBusy(() => episodes.openEpisodePicker()),
    },
  ];
}
