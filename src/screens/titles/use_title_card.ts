/*
 * Gives a card its mouse handlers: a tap opens the title, a secondary press shows its menu, and a
 * highlight prepares its page. The hook binds them to the current page and providers, so a list
 * can call the returned function for each of its titles.
 */
import { useCallback } from 'react';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import type { MenuPlace } from '../../orvy_design/panels/popup_menu.tsx';
import { usePage } from '../../platform/navigator/use_page.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { openTitleDetails } from './open_title_details.ts';
import { scheduleDetailsPrefetch } from './prefetch_title_details.ts';
import { useTitleMenu } from './use_title_menu.ts';

/**
 * The optional two are left out for an addon's title, which can only be tapped.
 */
interface TitleCardActions {
  readonly onTap: () => void;
  readonly onSecondaryPress?: (place: MenuPlace) => void;
  readonly onHighlightChanged?: (isHighlighted: boolean) => void;
}

/** `const actionsOf = useTitleCard()`: what the mouse does on the card of a title. */
export function useTitleCard(): (title: TmdbListItem) => TitleCardActions {
  const providers = useProviders();
  const page = usePage();
  const showTitleMenu = useTitleMenu();
  return useCallback(
    (title) => {
      // Outside a page a tap does nothing.
      const onTap = () => page && openTitleDetails(providers, page, title);
      // What an addon offers must first be found in the film database.
      if (title.provider === 'stremio_catalog') return { onTap };
      return {
        onTap,
        onSecondaryPress: (place) => void showTitleMenu(title, place),
        // Leaving is passed on as well as entering, because it cancels the prefetch that is still
        // waiting.
        onHighlightChanged: (isLit) => scheduleDetailsPrefetch(providers, title, isLit),
      };
    },
    [providers, page, showTitleMenu],
  );
}
