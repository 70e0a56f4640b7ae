import { groupTitleLanguageVerdict } from '../../titles/language/group_language.ts';
import { languagesOfFlags, languagesOfEntry } from '../../titles/language/listed_languages.ts';
import {
  languagesOfRelease,
  type ReleaseLanguages,
} from '../../titles/language/release_languages.ts';
import { detectScriptLanguage } from '../../titles/language/script_language.ts';
import type { LanguageCodes } from '../../titles/words/word_tables.ts';
import { factsOf, withoutSubtitles } from './addon_facts.ts';
import type { StreamCandidate } from './stream_candidate.ts';

const SEVERAL = /\bmulti\b/i;
/** "Language:", "1080p Audio:", "Audio" */
const HEADING = /^(?:[^:]*\p{L}\s*:|\s*audio\b)/iu;
/** "SE: 57" seeders, "IT: Welcome to Derry", "Est: 2h", "Tam: 2 GB", "Subido por: Ana" */
const NO_LANGUAGES = /\b(?:SE ?: ?\d+|IT:(?! ?\d)|(?:Est|[Tt]am|[Pp]or) ?:)/gu;
/** "Dublado: Não", "VF: ❌ VOSTFR: ✅" */
const DENIED =
  /(?<!\p{L})\p{L}+ ?: ?(?:❌|[Nn](?:ão|ein|ie|on)(?=\s*(?:$|[^\p{L}\s]|\p{L}+ ?:)))/gmu;
/** Behind them stands what is heard. */
const SIGNS_OF_SOUND = /^[🔊🔉🔈🎧🗣🎙🎤🌐🌍🌎🌏]/u;
const SMALL_LETTER = /\p{Ll}/u;
const SPACE_BETWEEN_WORDS = /\p{L}\s+\p{L}/u;
const DIGIT = /\d/;
/** "SD" and "BD" are no countries: "SD FR 480p". */
const PICTURE = /\b(?:\d{3,4}[pi]|4K|SD|BD)\b/gi;
const WORDS = /\p{L}+/gu;
const NAME_WORDS = /[\p{L}\p{M}\p{N}]+/gu;

interface Spoken extends Pick<
  StreamCandidate,
  'languages' | 'isSubtitled' | 'likelyLanguage' | 'languageSignal'
> {
  /** The only other language that it can be read in: it was made for these. */
  readonly readers?: string;
}

/**
 * What an addon writes about a stream tells, and the name of its file; else what all of the addon is in. The title says
 * nothing of that: "Johnny English".
 */
export function languagesOfStream(
  about: string,
  file: string,
  { title, addonName }: { readonly title: string; readonly addonName: string },
): Spoken {
  const names = anyOf(title, addonName);
  const all = factsOf(about.replace(DENIED, ''));
  const facts = all.map(withoutSubtitles);
  const told = (about.includes(file) ? facts : [file, ...facts]).map((fact) =>
    languagesOfFact(fact.replace(names, '')),
  );
  const heard = told.flatMap((one) => [...one.heard]);
  const versions = told.flatMap(({ read }) => read ?? []);
  const [read] = heard.length > 0 ? [] : versions;
  const languages = read ?? new Set([...heard, ...languagesOfFlags(facts.join('\n'))]);
  const isSubtitled = read !== undefined;
  const subtitles = [
    ...versions.flatMap((one) => [...one]),
    ...all.filter((fact, place) => fact !== facts[place]).flatMap(languagesNamedIn),
  ];
  if (languages.size > 0) {
    const readers = onlyOneBeside(languages, subtitles);
    return { languages, isSubtitled, languageSignal: 'explicit', readers };
  }
  const script = (file ? [file] : facts).map(detectScriptLanguage).find(Boolean);
  const [usual = script] = groupTitleLanguageVerdict(addonName).languages;
  // Whoever names a file tells each language but English, which is one of those of "MULTi".
  const isLikelyEnglish =
    languagesOfRelease(file.replace(names, '')).isOfFile || SEVERAL.test(about);
  const likelyLanguage = usual ?? (isLikelyEnglish ? 'en' : undefined);
  const likely = new Set(likelyLanguage === undefined ? [] : [likelyLanguage]);
  const readers = onlyOneBeside(likely, subtitles);
  return { languages: likely, isSubtitled, likelyLanguage, languageSignal: 'neutral', readers };
}

function languagesNamedIn(fact: string): readonly string[] {
  const { heard, read = [] } = languagesOfRelease(fact);
  return [...heard, ...read, ...languagesOfFlags(fact)];
}

function onlyOneBeside(heard: LanguageCodes, read: readonly string[]): string | undefined {
  const [language, ...others] = new Set(read.filter((one) => !heard.has(one)));
  return others.length > 0 ? undefined : language;
}

/** However they are joined there: "Johnny.English". But "IT" is no film called "It". */
function anyOf(...names: readonly string[]): RegExp {
  const written = names.map((name) =>
    (name.match(NAME_WORDS) ?? []).join(String.raw`[^\p{L}\p{N}]+`),
  );
  return new RegExp(
    String.raw`(?<![\p{L}\p{N}])(?:${written.join('|')})(?![\p{L}\p{M}\p{N}])`,
    'u',
  );
}

function languagesOfFact(written: string): Pick<ReleaseLanguages, 'heard' | 'read'> {
  const fact = written.replace(NO_LANGUAGES, '');
  const [heading = ''] = HEADING.exec(fact) ?? [];
  // "VF: 1080p" and "Napisy: PL", but "Language: German".
  const version = languagesOfRelease(heading);
  const listed = version.read ? [] : languagesListed(fact, heading);
  if (listed.length > 0) return { heard: new Set(listed) };
  const isVersion = version.read !== undefined || version.heard.size > 0;
  return languagesOfRelease(isVersion ? fact : fact.slice(heading.length));
}

/** "HI JA", "hin-eng", "🎧 hi" and "Audio: Hindi", but not "Ben". */
function languagesListed(fact: string, heading: string): readonly string[] {
  const list = fact.slice(heading.length).replace(PICTURE, '').trim();
  const words = list.match(WORDS) ?? [];
  const isList =
    SIGNS_OF_SOUND.test(fact) ||
    heading !== '' ||
    (words.length > 1 && !(SMALL_LETTER.test(list) && SPACE_BETWEEN_WORDS.test(list)));
  const languages = words.map(languagesOfEntry);
  return isList && !DIGIT.test(list) && languages.every(({ size }) => size > 0)
    ? languages.flatMap((one) => [...one])
    : [];
}
