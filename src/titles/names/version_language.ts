import { foldTitle } from '../../core/letters/title_accents.ts';
import { type ContentLanguageVerdict, explicit } from '../language/language_verdict.ts';
import { type Subtitles, subtitlesIn, tellsVersion } from '../language/subtitles_in.ts';
import { looseName } from './comparable_name.ts';
import { languageBesideName, placeOf } from './language_beside_name.ts';
import { stripLeadingTags } from './title_tags.ts';
import { splitDottedTitle, splitWords, stripFileEnding } from './title_words.ts';

/** "Sub" and "Text" occur in names, "SUB" and "(Sub)" hardly do. */
const LIKE_A_NAME = /^\p{Lu}\p{Ll}+$/u;
const SMALL_LETTER = /\p{Ll}/u;

/** As a source writes it. */
export interface WrittenVersion {
  /** Of the film or series. */
  readonly title: string;
  /** All that an episode's title says behind its number. */
  readonly behindNumber?: string;
  readonly group?: string;
}

export interface VersionLanguage extends ContentLanguageVerdict {
  /** The languages are only read, not heard. */
  readonly isSubtitled: boolean;
}

/**
 * What is heard or read in a film or series once its name is known: see `languageBesideName`. "The Sub" and "Legends"
 * aren't subtitled.
 */
export function versionLanguage(
  written: WrittenVersion,
  name: string,
  known: ContentLanguageVerdict,
): VersionLanguage {
  const told = languageBesideName(written.title, name, known, written.behindNumber);
  const subtitles = told.multi ? undefined : subtitlesBeside(written, name);
  if (!subtitles) return { ...told, isSubtitled: false };
  const { languages, isVersion } = subtitles;
  if (told.signal === 'neutral') {
    const isTold = isVersion && languages.size > 0;
    return { ...(isTold ? explicit(languages) : { ...told, languages }), isSubtitled: true };
  }
  // Of a film in English the subtitles may be in others.
  const isRead = [...languages].some((language) => told.languages.has(language));
  return { ...told, isSubtitled: languages.size === 0 || isRead };
}

/** What stands beside the name counts first, and then the group. */
function subtitlesBeside(
  { title, behindNumber = '', group = '' }: WrittenVersion,
  name: string,
): Subtitles | undefined {
  // Some playlists have a group for each of their series.
  const shelf = foldTitle(title).startsWith(foldTitle(group)) ? '' : group;
  if (![title, behindNumber, shelf].some(tellsVersion)) return undefined;
  const texts = [withoutNames(behindNumber), ...textsBeside(title, name), shelf];
  return subtitlesIn(texts.find(tellsVersion) ?? '');
}

function textsBeside(title: string, name: string): readonly string[] {
  const words = splitWords(splitDottedTitle(stripFileEnding(title)));
  const wanted = looseName(name);
  const place = wanted === '' ? undefined : placeOf(wanted, words);
  if (place) {
    return [words.slice(place.end), words.slice(0, place.start)].map((part) => part.join(' '));
  }
  // The source may know it under another name.
  const written = words.join(' ');
  const untagged = stripLeadingTags(written);
  return [withoutNames(untagged), written.slice(0, -untagged.length)];
}

/** A text that may hold names, if it surely tells a version. */
function withoutNames(text: string): string {
  return splitWords(text).some(isClear) || subtitlesIn(text)?.languages.size ? text : '';
}

/** "Sans titre" isn't subtitled, but "vostfr" is. */
function isClear(word: string): boolean {
  if (LIKE_A_NAME.test(word) || !tellsVersion(word)) return false;
  return !SMALL_LETTER.test(word) || subtitlesIn(word)?.isVersion !== false;
}
