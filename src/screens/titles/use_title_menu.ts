/*
 * Shows a small menu for a title and carries out the choice: more about it, or adding it to or
 * removing it from the favourites. Whether it is a favourite is read at the moment of the press,
 * and that decides the icon and the wording. The toggling itself, with its errors, is left to the
 * hook for favourites.
 */
import favorite from '@material-symbols/svg-400/rounded/favorite-fill.svg';
import notFavorite from '@material-symbols/svg-400/rounded/favorite.svg';
import info from '@material-symbols/svg-400/rounded/info.svg';
import { useCallback } from 'react';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import {
  type MenuEntry,
  type MenuPlace,
  showPopupMenu,
} from '../../orvy_design/panels/popup_menu.tsx';
import { usePage } from '../../platform/navigator/use_page.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { isFavoriteProvider } from '../../watch_state/toggle_favorite.ts';
import { openTitleInfo } from './open_title_details.ts';
import { favoriteKeyOf, useToggleFavorite } from './use_toggle_favorite.ts';

/** `const showTitleMenu = useTitleMenu()`: what can be done with a title without opening it. */
export function useTitleMenu(): (title: TmdbListItem, place: MenuPlace) => Promise<void> {
  const { titles } = useTexts();
  const page = usePage();
  const providers = useProviders();
  const toggleFavorite = useToggleFavorite();
  return useCallback(
    async (title, place) => {
      if (!page) return;
      // Undefined means that it isn't known yet; the entry is then left out, since its text could
      // say the wrong thing.
      const isFavorite = providers.read(isFavoriteProvider(favoriteKeyOf(title)));
      // Titles that only a source has aren't the same on another device.
      const canBeFavorite =
        providers.read(isSignedInProvider) && title.provider === 'tmdb' && isFavorite !== undefined;
      const list: MenuEntry<'open' | 'list'> = {
        value: 'list',
        icon: isFavorite ? favorite : notFavorite,
        text: isFavorite ? titles.removeFavorite : titles.addFavorite,
      };
      const open = { value: 'open', icon: info, text: titles.moreInfo } as const;
      // A guest sees only the first entry, and so does anyone on a title that isn't from the film
      // database.
      const chosen = await showPopupMenu(page.router, place, [
        open,
        ...(canBeFavorite ? [list] : []),
      ]);
      // Any other outcome, such as a menu closed without a choice, changes nothing.
      if (chosen === 'open') openTitleInfo(providers, page, title);
      else if (chosen === 'list') toggleFavorite(title);
    },
    [titles, page, providers, toggleFavorite],
  );
}
