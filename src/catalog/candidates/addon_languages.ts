import { groupTitleLanguageVerdict } from '../../titles/language/group_language.ts';
import {
  languagesOfRelease,
  type ReleaseLanguages,
} from '../../titles/language/release_languages.ts';
import { detectScriptLanguage } from '../../titles/language/script_language.ts';
import { languagesOfFlags, languagesOfWord } from '../../titles/language/word_languages.ts';
import type { LanguageCodes } from '../../titles/words/word_tables.ts';
import { factsOf, withoutSubtitles } from './addon_facts.ts';
import type { StreamCandidate } from './stream_candidate.ts';

const SEVERAL = /\bmulti\b/i;
const HEADING = /^\p{L}[\p{L}-]*\s*:/u;
/** Behind them stands what is heard. */
const SIGNS_OF_SOUND = /^[🔊🔉🔈🎧🗣🎙🎤🌐🌍🌎🌏]/u;
const SMALL_LETTER = /\p{Ll}/u;
const SPACE_BETWEEN_WORDS = /\p{L}\s+\p{L}/u;
const DIGIT = /\d/;
const WORDS = /\p{L}+/gu;

type Spoken = Pick<
  StreamCandidate,
  'languages' | 'isSubtitled' | 'likelyLanguage' | 'languageSignal'
>;

/**
 * What an addon writes about a stream tells, and the name of its file; else what all of the addon is in. The title says
 * nothing of that: "Johnny English".
 */
export function languagesOfStream(
  about: string,
  file: string,
  { title, addonName }: { readonly title: string; readonly addonName: string },
): Spoken {
  const names = [title, addonName].map(lettersOf);
  const facts = factsOf(about).map(withoutSubtitles);
  const told = (about.includes(file) ? facts : [file, ...facts])
    .filter((fact) => !names.includes(lettersOf(fact)))
    .map(languagesOfFact);
  const heard = told.flatMap((one) => [...one.heard]);
  const read = heard.length > 0 ? undefined : told.find((one) => one.read)?.read;
  const languages = read ?? new Set([...heard, ...languagesOfFlags(facts.join('\n'))]);
  const isSubtitled = read !== undefined;
  if (languages.size > 0) return { languages, isSubtitled, languageSignal: 'explicit' };
  const script = (file ? [file] : facts).map(detectScriptLanguage).find(Boolean);
  const [usual = script] = groupTitleLanguageVerdict(addonName).languages;
  // Whoever names a file tells each language but English, which is one of those of "MULTi".
  const isLikelyEnglish = languagesOfRelease(file).isOfFile || SEVERAL.test(about);
  const likelyLanguage = usual ?? (isLikelyEnglish ? 'en' : undefined);
  const likely = new Set(likelyLanguage === undefined ? [] : [likelyLanguage]);
  return { languages: likely, isSubtitled, likelyLanguage, languageSignal: 'neutral' };
}

/** The language that a stream can be read in beside those that are heard, if it's a single one: it was made for these. */
export function languageOfReaders(about: string, heard: LanguageCodes): string | undefined {
  const told = factsOf(about).flatMap((fact) => {
    const release = languagesOfRelease(fact);
    return [...release.heard, ...(release.read ?? []), ...languagesOfFlags(fact)];
  });
  const [language, ...others] = new Set(told.filter((one) => !heard.has(one)));
  return others.length > 0 ? undefined : language;
}

function lettersOf(text: string): string {
  return (text.match(WORDS) ?? []).join(' ').toLowerCase();
}

function languagesOfFact(fact: string): Pick<ReleaseLanguages, 'heard' | 'read'> {
  const listed = languagesListed(fact);
  return listed.length > 0
    ? { heard: new Set(listed) }
    : languagesOfRelease(fact.replace(HEADING, ''));
}

/** "HI JA", "hin-eng", "🎧 hi" and "Audio: Hindi", but not "Ben". */
function languagesListed(fact: string): readonly string[] {
  const words = fact.replace(HEADING, '').match(WORDS) ?? [];
  const isList =
    SIGNS_OF_SOUND.test(fact) ||
    HEADING.test(fact) ||
    (words.length > 1 && !(SMALL_LETTER.test(fact) && SPACE_BETWEEN_WORDS.test(fact)));
  const languages = words.map(languagesOfWord);
  return isList && !DIGIT.test(fact) && languages.every(({ size }) => size > 0)
    ? languages.flatMap((one) => [...one])
    : [];
}
