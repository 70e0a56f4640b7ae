/*
 * Shows a star that is filled for a favourite and outlined otherwise, and toggles the channel when
 * pressed. The caller owns isFavorite; the star keeps no state of its own and changes its look
 * only when that property changes.
 */
import star from '@material-symbols/svg-400/rounded/star-fill.svg';
import starOutline from '@material-symbols/svg-400/rounded/star.svg';
import { useHasBackend } from '../../core/backend/use_has_backend.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { IconButton } from '../../orvy_design/controls/icon_button.tsx';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import styles from './favorite_star.module.css';
import { useToggleLiveFavorite } from './use_toggle_live_favorite.ts';

interface FavoriteStarProps {
  readonly channel: LiveChannel;
  readonly isFavorite: boolean;
  readonly size: number;
  /** Once the channel is no favourite any more. */
  readonly onRemoved?: () => void;
}

/** Adds a channel to "My channels", or takes it out. */
export function FavoriteStar({ channel, isFavorite, size, onRemoved }: FavoriteStarProps) {
  const { channels } = useTexts();
  const toggleFavorite = useToggleLiveFavorite();
  const hasBackend = useHasBackend();
  const press = async (): Promise<void> => {
    const hasChanged = await toggleFavorite(channel);
    // isFavorite is still the value from the render that was pressed, so true here means the
    // channel has just been taken out. A guest's press answers false, and a failed toggle throws
    // above; neither reaches onRemoved.
    if (hasChanged && isFavorite) onRemoved?.();
  };
  // Without accounts nobody can have any.
  if (!hasBackend) return null;
  // The early return stands after the hooks, because React needs them called in the same order on
  // each render.
  return (
    <IconButton
      icon={isFavorite ? star : starOutline}
      iconSize={size}
      label={isFavorite ? channels.removeFavorite : channels.addFavorite}
      aria-pressed={isFavorite}
      className={isFavorite ? styles.favorite : styles.other}
      data-testid={`live:mobile-favorite:${channel.id}`}
      onPressed={() => reportFailureUnawaited(press(), 'toggle_live_favorite')}
    />
  );
}
