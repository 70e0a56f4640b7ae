/*
 * Joins the text definitions of all areas into one table per language. Both tables are built once,
 * when the module loads: makeTable walks through AREAS and has textTable take one side of each
 * pair. After that, lookupOrvyL10n only hands out a finished table. Callers reach a text by area
 * and key, and a function entry gives them a string in the table's language.
 */
import { accountTexts } from './account_texts.ts';
import { activityTexts } from './activity_texts.ts';
import { candidateTexts } from './candidate_texts.ts';
import { channelTexts } from './channel_texts.ts';
import { commonTexts } from './common_texts.ts';
import { detailsTexts } from './details_texts.ts';
import { episodeTexts } from './episode_texts.ts';
import { errorTexts } from './error_texts.ts';
import { genreTexts } from './genre_texts.ts';
import { guideTexts } from './guide_texts.ts';
import { homeTexts } from './home_texts.ts';
import { indexingTexts } from './indexing_texts.ts';
import { keyboardTexts } from './keyboard_texts.ts';
import { liveGroupTexts } from './live_group_texts.ts';
import { liveTexts } from './live_texts.ts';
import { nativePlayerTexts } from './native_player_texts.ts';
import { onboardingTexts } from './onboarding_texts.ts';
import type { OrvyLocale } from './orvy_locale.ts';
import { pageTexts } from './page_texts.ts';
import { playTexts } from './play_texts.ts';
import { playerControlTexts } from './player_control_texts.ts';
import { playerTexts } from './player_texts.ts';
import { profileTexts } from './profile_texts.ts';
import { progressTexts } from './progress_texts.ts';
import { searchTexts } from './search_texts.ts';
import { settingsTexts } from './settings_texts.ts';
import { shellTexts } from './shell_texts.ts';
import { simklTexts } from './simkl_texts.ts';
import { otherSourceErrorTexts, sourceErrorTexts } from './source_error_texts.ts';
import { sourcePageTexts } from './source_page_texts.ts';
import { sourceStatusTexts } from './source_status_texts.ts';
import { stremioImportTexts } from './stremio_import_texts.ts';
import { textTable, type TextDefinition, type TextTable } from './text_table.ts';
import { titleTexts } from './title_texts.ts';
import { updateTexts } from './update_texts.ts';

/** Every text that a person sees, by area. A new area adds its file and one line here. */
const AREAS = {
  activity: activityTexts,
  candidates: candidateTexts,
  channels: channelTexts,
  account: accountTexts,
  common: commonTexts,
  details: detailsTexts,
  episodes: episodeTexts,
  errors: errorTexts,
  genres: genreTexts,
  guides: guideTexts,
  home: homeTexts,
  indexing: indexingTexts,
  keyboard: keyboardTexts,
  live: liveTexts,
  liveGroups: liveGroupTexts,
  nativePlayer: nativePlayerTexts,
  onboarding: onboardingTexts,
  otherSourceErrors: otherSourceErrorTexts,
  pages: pageTexts,
  play: playTexts,
  player: playerTexts,
  profiles: profileTexts,
  playerControls: playerControlTexts,
  progress: progressTexts,
  search: searchTexts,
  settings: settingsTexts,
  shell: shellTexts,
  simkl: simklTexts,
  sourceErrors: sourceErrorTexts,
  sourcePages: sourcePageTexts,
  sourceStatus: sourceStatusTexts,
  stremioImport: stremioImportTexts,
  titles: titleTexts,
  updates: updateTexts,
} satisfies Record<string, Readonly<Record<string, TextDefinition>>>;

/**
 * Taken from the value itself, so a new line in AREAS appears in OrvyL10n without a second
 * declaration. The satisfies check keeps the exact keys of each area, which a plain Record
 * annotation would lose.
 */
type Areas = typeof AREAS;

/** The text table of one language: `texts.common.add`. */
export type OrvyL10n = { readonly localeName: OrvyLocale } & {
  /**
   * Maps every area to its table for one language, so a misspelt area is a compile error.
   */
  readonly [Area in keyof Areas]: TextTable<Areas[Area]>;
};

/**
 * This must stay below AREAS, which makeTable reads at once; above it, loading the module would
 * throw. makeTable itself may stand further down, since function declarations are hoisted. The
 * Record type demands an entry for each OrvyLocale, so a new language does not compile until it
 * has a table here.
 */
const tables: Record<OrvyLocale, OrvyL10n> = { en: makeTable('en'), fr: makeTable('fr') };

/**
 * Returns the same object on every call for a language, so looking texts up repeatedly builds
 * nothing new.
 */
export function lookupOrvyL10n(locale: OrvyLocale): OrvyL10n {
  return tables[locale];
}

function makeTable(localeName: OrvyLocale): OrvyL10n {
  // The index is the position in each pair: 0 for English, 1 for anything else. For en, common.add
  // becomes "Add"; for fr, "Ajouter". A third language would silently get the French side until
  // this choice is extended.
  const areas = Object.entries(AREAS).map(([name, definitions]) => [
    name,
    textTable(definitions, localeName === 'en' ? 0 : 1),
  ]);
  // Object.fromEntries loses the link between each name and its table, hence the cast, which the
  // compiler does not verify. The areas are spread last, so an area called localeName would
  // overwrite the language tag.
  return { localeName, ...Object.fromEntries(areas) } as OrvyL10n;
}
