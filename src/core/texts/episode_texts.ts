/*
 * Covers the labels for episodes, the actions on them and the confirmations shown afterwards.
 * Entries are pairs with English first and French second, or functions that return one. The
 * functions insert codes, dates and titles as they are, so whatever depends on the language must
 * be settled by the caller.
 */
import type { Bilingual } from './text_table.ts';

/** The episodes of a series, and what can be done with one. */
export const episodeTexts = {
  unavailable: ['Episodes unavailable', 'Épisodes indisponibles'],
  holdForOptions: ['Hold OK for options', 'Maintenir OK : options'],
  upNext: ['Up next', 'À suivre'],
  options: (episode: string): Bilingual => [
    `Episode options: ${episode}`,
    `Options de l’épisode : ${episode}`,
  ],
  untitled: (number: number): Bilingual => [`Episode ${number}`, `Épisode ${number}`],
  // At 0 the languages part: "0 episodes", but "0 épisode", since French counts everything below 2
  // as singular.
  count: (count: number): Bilingual => [
    `${count} ${count === 1 ? 'episode' : 'episodes'}`,
    `${count} ${count < 2 ? 'épisode' : 'épisodes'}`,
  ],
  // The same string goes into both languages, so the date has to be written in the reader's
  // language beforehand.
  aired: (date: string): Bilingual => [`Aired ${date}`, `Diffusé le ${date}`],

  markWatched: ['Mark watched', 'Marquer vu'],
  markUnwatched: ['Mark unwatched', 'Marquer non vu'],
  markPreviousWatched: [
    'Mark this and earlier episodes as watched',
    "Marquer vus jusqu'à celui-ci",
  ],
  markSeasonWatched: ['Mark the season as watched', 'Marquer la saison comme vue'],
  restart: ['Start from the beginning', 'Reprendre depuis le début'],
  viewSources: ['View sources', 'Voir les sources'],

  markedWatched: (code: string): Bilingual => [
    `${code} marked as watched`,
    `${code} marqué comme vu`,
  ],
  markedUnwatched: (code: string): Bilingual => [
    `${code} marked as unwatched`,
    `${code} marqué comme non vu`,
  ],
  restarted: (code: string): Bilingual => [
    `${code} will start from the beginning`,
    `${code} reprendra depuis le début`,
  ],
  // The count is that of the episodes just marked, not of the season.
  markedCount(count: number): Bilingual {
    // Zero gets a sentence of its own: nothing had to be marked, and "0 episodes marked" would
    // read like a failure. After this check 1 is the only singular left, so one test serves both
    // languages.
    if (count === 0) return ['Already all watched', 'Déjà tout vu'];
    return count === 1
      ? ['1 episode marked as watched', '1 épisode marqué comme vu']
      : [`${count} episodes marked as watched`, `${count} épisodes marqués comme vus`];
  },
  signInToKeep: ['Sign in to keep your progress.', 'Connecte-toi pour garder ta progression.'],
} as const;
