import { groupTitleLanguageVerdict } from '../../titles/language/group_language.ts';
import { preferredLanguageOf } from '../../titles/language/preferred_language.ts';
import { languagesOfRelease } from '../../titles/language/release_languages.ts';
import { detectScriptLanguage } from '../../titles/language/script_language.ts';
import type { StreamCandidate } from './stream_candidate.ts';

const FLAG = /[\u{1F1E6}-\u{1F1FF}]{2}/gu;
/** From a letter of a flag to the one that it stands for. */
const FLAG_LETTERS = 0x1f1e6 - 65;
const SEVERAL = /\bmulti\b/i;
/** What follows is only read: "💬 🇬🇧 🇩🇪", "Subs: English/French", "Subs EN FR", "Multi Subs / 🇬🇧 / 🇩🇪". */
const SUBTITLES = /(?:💬|\bsub(?:title)?s?\s*:|^[^\p{L}\n]*sub(?:title)?s\b|\bmulti subs \/).*/gimu;

type Spoken = Pick<
  StreamCandidate,
  'languages' | 'isSubtitled' | 'likelyLanguage' | 'languageSignal'
>;

/** What an addon writes about a stream tells, and the name of its file; else what all of the addon is in. */
export function languagesOfStream(about: string, file: string, addonName: string): Spoken {
  const written = about.replace(SUBTITLES, '');
  const told = [file, ...written.split('\n')].map(languagesOfRelease);
  const heard = told.flatMap((one) => [...one.heard]);
  const read = heard.length > 0 ? undefined : told.find((one) => one.read)?.read;
  const languages = read ?? new Set([...heard, ...languagesOfFlags(written)]);
  const isSubtitled = read !== undefined;
  if (languages.size > 0) return { languages, isSubtitled, languageSignal: 'explicit' };
  const [usual = detectScriptLanguage(file || written)] =
    groupTitleLanguageVerdict(addonName).languages;
  // Whoever names a file tells each language but English, which is one of those of "MULTi".
  const isLikelyEnglish = told.some(({ isOfFile }) => isOfFile) || SEVERAL.test(written);
  const likelyLanguage = usual ?? (isLikelyEnglish ? 'en' : undefined);
  const likely = new Set(likelyLanguage === undefined ? [] : [likelyLanguage]);
  return { languages: likely, isSubtitled, likelyLanguage, languageSignal: 'neutral' };
}

/** Of countries with several the one that most people speak. */
function languagesOfFlags(text: string): readonly string[] {
  return [...text.matchAll(FLAG)].flatMap(([flag]) => {
    const region = flag.replace(/./gu, (letter) =>
      String.fromCharCode(letter.codePointAt(0)! - FLAG_LETTERS),
    );
    const { language } = new Intl.Locale('und', { region }).maximize();
    return language === 'und' ? [] : (preferredLanguageOf(language) ?? []);
  });
}
