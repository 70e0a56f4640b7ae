/*
 * Gathers the actions on a title that do not play it: the star and clearing the progress. An
 * action that is not possible is undefined, which callers can take as a sign to leave out its
 * button.
 */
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
  /** Under each id that it has a star under, or under its own. */
  readonly items: readonly TmdbListItem[];
  /** That of a series is kept as its episodes'. */
  readonly progressKeys: readonly ProgressLookupKey[];
  readonly hasProgress: boolean;
}

/** What can be done with a title besides playing it. */
export function useTitleActions({ items, progressKeys, hasProgress }: WatchedTitle) {
  const texts = useTexts();
  const providers = useProviders();
  const router = useRouter();
  const toggle = useToggleFavorite();
  const isTv = useIsTvLayout();
  const isSignedIn = useProvider(isSignedInProvider);
  // A guest on a TV gets no star, a guest elsewhere does, and without a backend nobody does. The
  // hook stands first, so that it runs at each render.
  const canBeFavorite = useHasBackend() && (isSignedIn || !isTv);
  const clear = async () => {
    // The keys are cleared one after another, and a failure ends the loop: if the second of three
    // fails, the first stays cleared and the third is untouched.
    await confirmClearProgress(router, texts, async () => {
      for (const key of progressKeys) await providers.read(clearTitleProgressProvider).call(key);
    });
  };
  // There must be at least one item: the first decides whether the title shows as a favourite,
  // while toggling goes through them all.
  return {
    isFavorite: useProvider(isFavoriteProvider(favoriteKeyOf(items[0]!))) ?? false,
    toggleFavorite: canBeFavorite ? () => items.forEach(toggle) : undefined,
    clearProgress: hasProgress
      ? () => reportFailureUnawaited(clear(), 'clear_progress')
      : undefined,
  };
}
