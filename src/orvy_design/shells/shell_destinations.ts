/*
 * Holds the one list of places that the shells lead to, and a shorter one for the touch bars,
 * derived by filtering so that order and entries stay in step. The navigation rows of phone and
 * desktop draw their items from the shorter list.
 */
import homeSelected from '@material-symbols/svg-400/rounded/home-fill.svg';
import home from '@material-symbols/svg-400/rounded/home.svg';
import liveSelected from '@material-symbols/svg-400/rounded/live_tv-fill.svg';
import live from '@material-symbols/svg-400/rounded/live_tv.svg';
import search from '@material-symbols/svg-400/rounded/search.svg';
import settingsSelected from '@material-symbols/svg-400/rounded/settings-fill.svg';
import settings from '@material-symbols/svg-400/rounded/settings.svg';
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';

export interface ShellDestination {
  /**
   * Also matched as a prefix of the current path, so '/settings/x' selects '/settings'. No path
   * should begin with another's.
   */
  readonly path: string;
  /**
   * A function, so that the label is looked up in the texts current at rendering.
   */
  readonly label: (texts: OrvyL10n) => string;
  readonly icon: string;
  readonly selectedIcon?: string;
}

/** Where the shells lead, in their order. */
export const shellDestinations: readonly ShellDestination[] = [
  { path: '/home', label: ({ shell }) => shell.home, icon: home, selectedIcon: homeSelected },
  { path: '/search', label: ({ shell }) => shell.search, icon: search },
  { path: '/live', label: ({ shell }) => shell.live, icon: live, selectedIcon: liveSelected },
  {
    path: '/settings',
    label: ({ shell }) => shell.settings,
    icon: settings,
    selectedIcon: settingsSelected,
  },
];

/** A phone and a desktop search in a field of their own. */
export const touchDestinations = shellDestinations.filter(({ path }) => path !== '/search');
