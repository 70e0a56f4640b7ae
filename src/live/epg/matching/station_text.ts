import { plainText } from '../../catalog/plain_channel_name.ts';

/** What panels and guides write in many ways, and how it's read. */
const READINGS: readonly (readonly [written: RegExp, read: string])[] = [
  // "ABC (WABC) New York, NY"
  [/\([kw][a-z]{2,3}\) ([^(]+?),? [a-z]{2}(?= hd| \(|$)/, '$1'],
  // "TF1 (S)", but "HBO (W)" shows all three hours later.
  [/[([](?!w)[a-z][)\]]/g, ' '],
  // "TF1 Backup 2"
  [/\b(?:alt|backup|bk|bkp|feed|opt|option|server|source|vip)[ .-]+\d+\b/g, ' '],
  // "TF1 H.265", "TF1 50 fps", "TF1 HD+"
  [/\b(?:h[ .-]?26[45]|\d+ ?(?:bit|fps)|5\.1|hd ?\+(?! ?\d))/g, ' hd '],
  // "Sky Arts +1" shows what "Sky Arts" showed an hour before.
  [/(?:\+|\bplus) ?(\d+)h?\b/g, ' later$1 '],
  // "Canal Plus"
  [/plus\b/g, '+'],
  // "TF1 (2)", the second of several streams
  [/[([](\d+)[)\]]/g, ' #$1 '],
  // "FR: 15 - TF1", the fifteenth of a list
  [/(^|[:|\]] ?)(?=\d+(?: -|[.)]) )/g, '$1#'],
];
/** "Canal+ 1" may be no "+1". */
const PLUS_OF_NAME = /(?<=\p{L})\+ (?=\d)/gu;

/** A name in plain letters and signs, in each way in which it may be read. */
export function readStationText(name: string): readonly string[] {
  const text = plainText(name);
  const named = text.replace(PLUS_OF_NAME, '+ - ');
  return (named === text ? [text] : [text, named]).map(readText);
}

function readText(name: string): string {
  return READINGS.reduce((text, [written, read]) => text.replace(written, read), name);
}
