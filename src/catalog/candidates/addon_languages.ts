import { foldTitle } from '../../core/letters/title_accents.ts';
import { groupTitleLanguageVerdict } from '../../titles/language/group_language.ts';
import { isSubtitledVersion, tellsSubtitles } from '../../titles/language/language_names.ts';
import { preferredLanguageOf } from '../../titles/language/preferred_language.ts';
import { languagesOfRelease } from '../../titles/language/release_languages.ts';
import { detectScriptLanguage } from '../../titles/language/script_language.ts';
import { LANGUAGE_TAGS } from '../../titles/words/tags.ts';
import { type LanguageCodes, wordSet } from '../../titles/words/word_tables.ts';
import type { StreamCandidate } from './stream_candidate.ts';

const FLAG = /\p{RI}{2}/gu;
/** From a letter of a flag to the one that it stands for. */
const FLAG_LETTERS = 0x1f1e6 - 65;
const SEVERAL = /\bmulti\b/i;
/** A line, a sign, a bar, a heading or a tag begins something else: "🔊 🇬🇧 📝 🇩🇪". Between flags a bar is a mere comma. */
const BETWEEN_FACTS =
  /\n|[|•·](?!\s*\p{RI})|(?=\p{Extended_Pictographic}|(?<!\p{L})\p{L}+\s*:|[[(]\p{Lu}{2,3}(?:[ /+,&|-]+\p{Lu}{2,3})*[\])])/u;
const HEADING = /^\p{L}+\s*:/u;
/** Behind them stands what is heard. */
const SIGNS_OF_SOUND = /^[🔊🔉🔈🎧🗣🎙🎤🌐🌍🌎🌏]/u;
/** Behind them stands what can be read. */
const SIGNS_OF_SUBTITLES = /^[💬📝🗨🗒💭🔤]/u;
/** "Subs: EN", "CC 🇬🇧" */
const BEFORE_LIST = /^\s*:|^[^\p{L}\p{N}]*\p{RI}/u;
const LAST_FLAGS = /(?:\p{RI}{2}[^\p{L}\p{N}\p{RI}]*)+$/u;
const SMALL_LETTER = /\p{Ll}/u;
const WORDS = /\p{L}+/gu;
const CAPTIONS = wordSet('cc st srt captions');

type Spoken = Pick<
  StreamCandidate,
  'languages' | 'isSubtitled' | 'likelyLanguage' | 'languageSignal'
>;

/** What an addon writes about a stream tells, and the name of its file; else what all of the addon is in. */
export function languagesOfStream(about: string, file: string, addonName: string): Spoken {
  const facts = about.split(BETWEEN_FACTS).map(withoutSubtitles);
  const told = (about.includes(file) ? facts : [file, ...facts]).map((fact) =>
    languagesOfRelease(fact.replace(HEADING, '')),
  );
  const heard = told.flatMap((one) => [...one.heard]);
  const read = heard.length > 0 ? undefined : told.find((one) => one.read)?.read;
  const languages =
    read ??
    new Set([...heard, ...facts.flatMap(languagesOfCodes), ...languagesOfFlags(facts.join('\n'))]);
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
  const told = about.split(BETWEEN_FACTS).flatMap((fact) => {
    const release = languagesOfRelease(fact);
    return [...release.heard, ...(release.read ?? []), ...languagesOfFlags(fact)];
  });
  const [language, ...others] = new Set(told.filter((one) => !heard.has(one)));
  return others.length > 0 ? undefined : language;
}

/** "Audio: English Subs: French" is heard in English, "🇩🇪 subs" in nothing that it tells. */
function withoutSubtitles(fact: string): string {
  if (SIGNS_OF_SUBTITLES.test(fact)) return '';
  const named = [...fact.matchAll(WORDS)].find(([word]) => namesSubtitles(word));
  if (!named) return fact;
  const [word] = named;
  const before = fact.slice(0, named.index);
  const behind = fact.slice(named.index + word.length);
  if (BEFORE_LIST.test(behind)) return before;
  if (LAST_FLAGS.test(before)) return before.replace(LAST_FLAGS, '') + behind;
  // "Subs EN FR", but "SUB ITA" is what a version is called.
  const isHeading = before.search(WORDS) < 0 && foldTitle(word) !== 'sub';
  return isHeading ? before : fact;
}

function namesSubtitles(word: string): boolean {
  const key = foldTitle(word);
  return CAPTIONS.has(key) || (tellsSubtitles(key) && !isSubtitledVersion(key));
}

/** "HI, JA", and "🎧 hi", but not "Ben". */
function languagesOfCodes(fact: string): readonly string[] {
  const words = fact.match(WORDS) ?? [];
  const isList = SIGNS_OF_SOUND.test(fact) || (words.length > 1 && !SMALL_LETTER.test(fact));
  const codes = words.map((word) => LANGUAGE_TAGS.get(word.toLowerCase()));
  return isList && codes.every(Boolean) ? codes.flatMap((languages) => [...languages!]) : [];
}

/** Of countries with several the one that most people speak. Many stand by the alphabet, so that English comes first. */
function languagesOfFlags(text: string): readonly string[] {
  const languages = [...text.matchAll(FLAG)].flatMap(([flag]) => {
    const region = flag.replace(/./gu, (letter) =>
      String.fromCharCode(letter.codePointAt(0)! - FLAG_LETTERS),
    );
    const { language } = new Intl.Locale('und', { region }).maximize();
    return language === 'und' ? [] : (preferredLanguageOf(language) ?? []);
  });
  return languages.toSorted((a, b) => Number(b === 'en') - Number(a === 'en'));
}
