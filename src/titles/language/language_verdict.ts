import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import type { LanguageCodes } from '../words/word_tables.ts';

export const PlaybackLanguageSignal = enumeration('PlaybackLanguageSignal', [
  'explicit',
  'neutral',
]);
export type PlaybackLanguageSignal = ValueOf<typeof PlaybackLanguageSignal>;

export interface ContentLanguageVerdict {
  /** Explicit when something names the languages. */
  readonly signal: PlaybackLanguageSignal;
  readonly languages: LanguageCodes;
  /** Several languages or dual audio; `languages` is empty then. */
  readonly multi: boolean;
}

export const MULTI_LANGUAGE: ContentLanguageVerdict = {
  signal: 'explicit',
  languages: new Set(),
  multi: true,
};
export const NO_LANGUAGE: ContentLanguageVerdict = {
  signal: 'neutral',
  languages: new Set(),
  multi: false,
};

/** The verdict for languages that something names. */
export function explicit(languages: LanguageCodes): ContentLanguageVerdict {
  return { signal: 'explicit', languages, multi: false };
}
