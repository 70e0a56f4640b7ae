import { foldTitle } from '../../core/letters/title_accents.ts';
import { tellsDubbing, tellsSubtitles } from '../language/language_names.ts';
import { languagesRead } from '../language/read_languages.ts';
import type { LanguageCodes } from '../words/word_tables.ts';
import { looseName } from './comparable_name.ts';
import { placeOf } from './language_beside_name.ts';
import { stripLeadingTags } from './title_tags.ts';
import { splitDottedTitle, splitWords, stripFileEnding } from './title_words.ts';

const SIGNS = /[^\p{L}\p{M}\p{N}]+/u;
/** "Sub" and "Text" occur in names, "SUB" and "(Sub)" hardly do. */
const LIKE_A_NAME = /^\p{Lu}\p{Ll}+$/u;

export interface WrittenVersion {
  /** As the source writes the title of the film or series. */
  readonly title: string;
  /** All that an episode's title says behind its number. */
  readonly behindNumber?: string;
  readonly group?: string;
}

/**
 * The languages that a version is only subtitled in: French for "Dexter VOSTFR", an empty set where nothing tells which
 * ("Heat OmU"). None for any other version, "The Sub" and "Legends" among them. What the title says beside its name
 * counts first, and then its group.
 */
export function languagesReadBeside(
  { title, behindNumber = '', group = '' }: WrittenVersion,
  name: string,
): LanguageCodes | undefined {
  // Some playlists have a group for each of their series.
  const shelf = title.startsWith(group) ? '' : group;
  const texts = [withoutNames(behindNumber), ...textsBeside(title, name), shelf];
  const telling = texts.find((text) => wordsOf(text).some(tellsVersion));
  return telling === undefined ? undefined : languagesRead(telling);
}

function textsBeside(title: string, name: string): readonly string[] {
  const words = splitWords(splitDottedTitle(stripFileEnding(title)));
  const place = placeOf(looseName(name), words);
  if (place)
    return [words.slice(place.end), words.slice(0, place.start)].map((part) => part.join(' '));
  // The source may know it under another name.
  const written = words.join(' ');
  const untagged = stripLeadingTags(written);
  return [withoutNames(untagged), written.slice(0, -untagged.length)];
}

/** A text that may hold names, as far as it surely tells a version. */
function withoutNames(text: string): string {
  const isClear = wordsOf(text).some((word) => tellsVersion(word) && !LIKE_A_NAME.test(word));
  return isClear || languagesRead(text)?.size ? text : '';
}

function tellsVersion(word: string): boolean {
  const key = foldTitle(word);
  return tellsSubtitles(key) || tellsDubbing(key);
}

function wordsOf(text: string): string[] {
  return text.split(SIGNS).filter(Boolean);
}
