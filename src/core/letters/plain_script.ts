import { plainLetters } from './plain_letters.ts';

/** Letters beyond Latin that most people write without their marks, and marks that they leave out. */
const PLAIN_LETTERS = plainLetters({
  е: 'ё',
  Е: 'Ё',
  α: 'ά',
  ε: 'έ',
  η: 'ή',
  ι: 'ίϊΐ',
  ο: 'ό',
  υ: 'ύϋΰ',
  ω: 'ώ',
  σ: 'ς',
  Α: 'Ά',
  Ε: 'Έ',
  Η: 'Ή',
  Ι: 'ΊΪ',
  Ο: 'Ό',
  Υ: 'ΎΫ',
  Ω: 'Ώ',
  ا: 'أإآٱ',
  ه: 'ة',
  ي: 'ىی',
  ك: 'ک',
  '': 'ـ\u064b\u064c\u064d\u064e\u064f\u0650\u0651\u0652',
});
const MARKED = new RegExp(`[${[...PLAIN_LETTERS.keys()].join('')}]`, 'g');

/** Greek to Arabic: all of these letters, and none of most titles. */
const OTHER_SCRIPT = /[\u0386-\u06cc]/;

/** "Тёмный" as it is mostly written: "Темный". */
export function plainScript(text: string): string {
  if (!OTHER_SCRIPT.test(text)) return text;
  return text.replace(MARKED, (letter) => PLAIN_LETTERS.get(letter) ?? letter);
}
