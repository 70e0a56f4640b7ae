import { foldTitle } from '../../core/letters/title_accents.ts';
import { isSubtitledVersion, tellsSubtitles } from '../../titles/language/language_names.ts';
import { languagesOfEntry } from '../../titles/language/listed_languages.ts';
import { wordSet } from '../../titles/words/word_tables.ts';

/** Between languages it's a mere comma. The sign comes first, as a search for what stands before it takes far longer. */
const BAR = /[|•·](?<=(\p{L}+|\p{RI}{2})\s*.)(?=\s*(\p{L}+|\p{RI}{2}))/gu;
/** "Legendado em português" is a version. Flags are a mere list, as is all behind it: "Subtitled in 🇫🇷 🇩🇪". */
const SUBTITLED_IN = /(?<!\p{L})(\p{L}+) (?:in|en|em|auf|al) (\p{L}+|(?=\p{RI}))/gu;
/** "▶️ Napisy PL: …", "SUB ITA: Server 2" */
const BEHIND_VERSION = /:(?<=(\p{L}+)\s+(\p{L}+)\s*:)/gu;
/** "[FRE/ENG]", but not the last ones of "[Multiple Subtitle][ENG][FRE]" or "Subs: [ENG]". */
const TAG = String.raw`(?<![\]):]\s*)[[(]\p{Lu}{2,3}(?:[ /+,&|-]+\p{Lu}{2,3})*[\])]`;
/** Behind something else: "The Italian Job: 1080p" is one thing. */
const HEADING = String.raw`(?<![\p{L}-])(?=\p{L}[\p{L}-]*\s*:)(?<=[:\p{Extended_Pictographic}].*)`;
/** A line, a sign, a bar, a heading or a tag begins something else: "🔊 🇬🇧 📝 🇩🇪". */
const BETWEEN_FACTS = new RegExp(
  String.raw`\n|[|•·]|(?=\p{Extended_Pictographic}|${HEADING}|${TAG})|(?<=${TAG})`,
  'u',
);
/** Behind them stands what can be read. */
const SIGNS_OF_SUBTITLES = /^[💬📝🗨🗒💭🔤]/u;
/** "Subs: EN", "CC 🇬🇧" */
const BEFORE_LIST = /^\s*:|^[^\p{L}\p{N}]*\p{RI}/u;
/** "Sous-titres" */
const FIRST_HALF = /\p{L}+-$/u;
/** "🇯🇵 (🇬🇧 subs)" */
const LAST_FLAGS = /(?:\p{RI}{2}[^\p{L}\p{N}\p{RI}([]*)+$/u;
/** "French audio, English and German subtitles" */
const BEFORE_COMMA = /^.*\baudio(?=\s*,)/iu;
const WORDS = /\p{L}+/gu;
const CAPTIONS = wordSet('cc st srt captions');

/** What an addon writes of a stream, in pieces that are about one thing each. */
export function factsOf(about: string): readonly string[] {
  const joined = about.replace(BAR, (bar, ...words: string[]) =>
    words.slice(0, 2).every((word) => languagesOfEntry(word).size > 0) ? ',' : bar,
  );
  const listed = joined.replace(SUBTITLED_IN, (words, word: string, next: string) => {
    if (!tellsSubtitles(foldTitle(word))) return words;
    return next ? `${word} ${next}\nSubs: ` : '\nSubs: ';
  });
  const apart = listed.replace(BEHIND_VERSION, (colon, word: string, language: string) =>
    tellsSubtitles(foldTitle(word)) && languagesOfEntry(language).size > 0 ? '\n' : colon,
  );
  return apart.split(BETWEEN_FACTS);
}

/** "Audio: English Subs: French" is heard in English, "🇩🇪 subs" in nothing that it tells. */
export function withoutSubtitles(fact: string): string {
  if (SIGNS_OF_SUBTITLES.test(fact)) return '';
  const named = [...fact.matchAll(WORDS)].find(([word]) => namesSubtitles(word));
  if (!named) return fact;
  const [word] = named;
  const before = fact.slice(0, named.index).replace(FIRST_HALF, '');
  const behind = fact.slice(named.index + word.length);
  if (BEFORE_LIST.test(behind)) return before;
  const [sound] = BEFORE_COMMA.exec(before) ?? [];
  if (sound) return sound;
  if (LAST_FLAGS.test(before)) return before.replace(LAST_FLAGS, '') + behind;
  // "Subs EN FR", but "SUB ITA" is what a version is called.
  const [next = ''] = behind.match(WORDS) ?? [];
  return foldTitle(word) !== 'sub' && languagesOfEntry(next).size > 0 ? before : fact;
}

function namesSubtitles(word: string): boolean {
  const key = foldTitle(word);
  return CAPTIONS.has(key) || (tellsSubtitles(key) && !isSubtitledVersion(key));
}
