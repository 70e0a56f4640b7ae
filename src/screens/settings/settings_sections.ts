/*
 * Defines the settings sections and what the list needs to show and open them. The enumeration
 * gives the order and the type, and the table adds path, icon and title for each value. Some
 * import names differ from the symbol they load: devices is the account circle and history the
 * sync symbol, so check the path before reusing one.
 */
import devices from '@material-symbols/svg-400/rounded/account_circle-fill.svg';
import groups from '@material-symbols/svg-400/rounded/category-fill.svg';
import info from '@material-symbols/svg-400/rounded/info-fill.svg';
import play from '@material-symbols/svg-400/rounded/play_circle-fill.svg';
import privacy from '@material-symbols/svg-400/rounded/shield-fill.svg';
import history from '@material-symbols/svg-400/rounded/sync-fill.svg';
import translate from '@material-symbols/svg-400/rounded/translate-fill.svg';
import tune from '@material-symbols/svg-400/rounded/tune-fill.svg';
import sources from '@material-symbols/svg-400/rounded/video_library-fill.svg';
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';

/**
 * The order here is the order on screen, and the first entry that is shown is the one open by
 * default in two columns. The names are also keys of the section values and part of the row
 * labels.
 */
export const SettingsSection = enumeration('SettingsSection', [
  'account',
  'sources',
  'liveGroups',
  'playback',
  'simkl',
  'language',
  'privacy',
  'advanced',
  'about',
]);
/**
 * Type and value share one name, so an import brings both the list of values and the union made
 * from it.
 */
export type SettingsSection = ValueOf<typeof SettingsSection>;

interface SectionEntry {
  readonly path: string;
  readonly icon: string;
  /**
   * A function and not a string, because the texts are known only when the list is drawn.
   */
  readonly title: (texts: OrvyL10n) => string;
}

/**
 * The Record makes the compiler ask for an entry as soon as a section is added above. The path is
 * what the single column list pushes, so it has to agree with the route of that page.
 */
export const settingsSections: Readonly<Record<SettingsSection, SectionEntry>> = {
  account: { path: '/settings/account', icon: devices, title: ({ settings }) => settings.account },
  sources: { path: '/settings/sources', icon: sources, title: ({ settings }) => settings.sources },
  liveGroups: {
    path: '/settings/live-groups',
    icon: groups,
    title: ({ liveGroups }) => liveGroups.page,
  },
  playback: { path: '/settings/playback', icon: play, title: ({ settings }) => settings.playback },
  simkl: { path: '/settings/simkl', icon: history, title: () => 'Simkl' },
  language: {
    path: '/settings/language',
    icon: translate,
    title: ({ settings }) => settings.language,
  },
  privacy: { path: '/settings/privacy', icon: privacy, title: ({ settings }) => settings.privacy },
  advanced: { path: '/settings/advanced', icon: tune, title: ({ settings }) => settings.advanced },
  about: { path: '/settings/about', icon: info, title: ({ settings }) => settings.about },
};
