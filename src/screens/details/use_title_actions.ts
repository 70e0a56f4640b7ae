import { confirmClearProgress } from '../../account/watching/confirm_clear_progress.ts';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { useHasBackend } from '../../core/backend/use_has_backend.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { clearTitleProgressProvider } from '../../watch_state/change_progress.ts';
import type { ProgressLookupKey } from '../../watch_state/playback_progress_statements.ts';
import { isFavoriteProvider } from '../../watch_state/toggle_favorite.ts';
import { favoriteKeyOf, useToggleFavorite } from '../titles/use_toggle_favorite.ts';

interface WatchedTitle {
  readonly item: TmdbListItem;
  /** That of a series is kept as its episodes'. */
  readonly progressKey: ProgressLookupKey;
  readonly hasProgress: boolean;
}

/** What can be done with a title besides playing it. */
export function useTitleActions({ item, progressKey, hasProgress }: WatchedTitle) {
  const texts = useTexts();
  const providers = useProviders();
  const router = useRouter();
  const toggle = useToggleFavorite();
  const isTv = useIsTvLayout();
  const isSignedIn = useProvider(isSignedInProvider);
  const canBeFavorite = useHasBackend() && (isSignedIn || !isTv);
  const clear = async () => {
    await confirmClearProgress(router, texts, () =>
      providers.read(clearTitleProgressProvider).call(progressKey),
    );
  };
  return {
    isFavorite: useProvider(isFavoriteProvider(favoriteKeyOf(item))) ?? false,
    toggleFavorite: canBeFavorite ? () => toggle(item) : undefined,
    clearProgress: hasProgress
      ? () => reportFailureUnawaited(clear(), 'clear_progress')
      : undefined,
  };
}
