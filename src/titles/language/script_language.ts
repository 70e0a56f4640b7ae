/** Scripts by the language they stand for, with their ranges; the first range that fits counts. */
const SCRIPT_RANGES: readonly (readonly [
  script: string,
  ...ranges: (readonly [number, number])[],
])[] = [
  ['latin_vi', [0x1ea0, 0x1ef9], [0x0111, 0x0111], [0x01a1, 0x01a1], [0x01b0, 0x01b0]],
  [
    'arabic',
    [0x0600, 0x06ff],
    [0x0750, 0x077f],
    [0x08a0, 0x08ff],
    [0xfb50, 0xfdff],
    [0xfe70, 0xfeff],
  ],
  ['cyrillic', [0x0400, 0x052f], [0xa640, 0xa69f]],
  ['el', [0x0370, 0x03ff]],
  ['hy', [0x0530, 0x058f]],
  ['he', [0x0590, 0x05ff], [0xfb1d, 0xfb4f]],
  ['hi', [0x0900, 0x097f]],
  ['bn', [0x0980, 0x09ff]],
  ['pa', [0x0a00, 0x0a7f]],
  ['gu', [0x0a80, 0x0aff]],
  ['or', [0x0b00, 0x0b7f]],
  ['ta', [0x0b80, 0x0bff]],
  ['te', [0x0c00, 0x0c7f]],
  ['kn', [0x0c80, 0x0cff]],
  ['ml', [0x0d00, 0x0d7f]],
  ['si', [0x0d80, 0x0dff]],
  ['th', [0x0e00, 0x0e7f]],
  ['lo', [0x0e80, 0x0eff]],
  ['my_mm', [0x1000, 0x109f]],
  ['ka', [0x10a0, 0x10ff]],
  ['am', [0x1200, 0x137f]],
  ['km', [0x1780, 0x17ff]],
  ['ja', [0x3040, 0x30ff], [0xff66, 0xff9d]],
  ['ko', [0xac00, 0xd7af], [0x1100, 0x11ff], [0x3130, 0x318f]],
  ['zh', [0x4e00, 0x9fff], [0x3400, 0x4dbf]],
];

/** In one row: every letter of a title in another script asks for them. */
const RANGES = SCRIPT_RANGES.flatMap(([script, ...ranges]) =>
  ranges.map(([first, last]) => ({ script, first, last })),
);

const BELOW_ALL_SCRIPTS = /^[\0-\u0110]*$/;
const LATIN_LETTER = /[A-Za-z\u00c0-\u024f\u1e00-\u1eff]/;

const URDU_LETTERS = /[\u0679\u0688\u0691\u06ba\u06c1\u06d2]/;
const PASHTO_LETTERS = /[\u067c\u0689\u0693\u0696\u069a\u06ab\u06bc]/;
const PERSIAN_LETTERS = /[\u067e\u0686\u0698\u06a9\u06af\u06cc]/;

const UKRAINIAN_LETTERS = /[єіїґ]/;
const SERBIAN_LETTERS = /[ђћ]/g;
const MACEDONIAN_LETTERS = /[ѓќѕ]/g;
const SERBIAN_OR_MACEDONIAN_LETTERS = /[јљњџ]/;

/** The language that the writing of a text tells, when at least a third of its letters agree. */
export function detectScriptLanguage(text: string): string | undefined {
  // Nearly every title ends here.
  if (BELOW_ALL_SCRIPTS.test(text)) return undefined;
  const counts = new Map<string, number>();
  let letters = 0;
  for (const character of text) {
    const script = scriptOfCodePoint(character.codePointAt(0)!);
    if (script !== undefined) counts.set(script, (counts.get(script) ?? 0) + 1);
    if (script !== undefined || LATIN_LETTER.test(character)) letters++;
  }
  const kana = counts.get('ja');
  if (kana !== undefined) {
    // Japanese is written in kana and Han characters together.
    counts.set('ja', kana + (counts.get('zh') ?? 0));
    counts.delete('zh');
  }
  let dominant = '';
  let dominantCount = 0;
  for (const [script, count] of counts) {
    if (count > dominantCount) [dominant, dominantCount] = [script, count];
  }
  if (dominantCount === 0 || dominantCount * 3 < letters) return undefined;
  if (dominant === 'arabic') return arabicScriptLanguageOf(text);
  if (dominant === 'cyrillic') return cyrillicLanguageOf(text);
  return dominant === 'latin_vi' ? 'vi' : dominant;
}

export function scriptOfCodePoint(codePoint: number): string | undefined {
  for (const { script, first, last } of RANGES) {
    if (codePoint >= first && codePoint <= last) return script;
  }
  return undefined;
}

/** Tells the languages written in Cyrillic apart by the small letters that only some of them have. */
export function cyrillicLanguageOf(text: string): string {
  const serbian = countOf(SERBIAN_LETTERS, text);
  const macedonian = countOf(MACEDONIAN_LETTERS, text);
  if (macedonian > serbian) return 'mk';
  if (serbian > 0 || SERBIAN_OR_MACEDONIAN_LETTERS.test(text)) return 'sr';
  return UKRAINIAN_LETTERS.test(text) ? 'uk' : 'ru';
}

/** Tells the languages written in Arabic letters apart. */
export function arabicScriptLanguageOf(text: string): string {
  if (URDU_LETTERS.test(text)) return 'ur';
  if (PASHTO_LETTERS.test(text)) return 'ps';
  return PERSIAN_LETTERS.test(text) ? 'fa' : 'ar';
}

function countOf(letters: RegExp, text: string): number {
  return text.match(letters)?.length ?? 0;
}
