import { plainText, wordsOf } from '../../catalog/plain_channel_name.ts';
import { isCountryOrLanguage } from './channel_home.ts';

/** "ABC (WABC) New York, NY", but not "HBO (WEST) FULL HD" */
const CALL_SIGN_AND_CITY = /\((?!west)([kw][a-z]{2,3})\) ([^(]+?),? [a-z]{2}(?= hd| \(|$)/;
/** Each of their cities has a station of its own. */
export const US_NETWORKS = ['abc', 'cbs', 'cw', 'fox', 'nbc', 'pbs', 'telemundo', 'univision'];
/** "ABC 7 NEW YORK (WABC)", "CBS 2 NEW YORK WCBS" */
const CALL_SIGN = new RegExp(
  `(?:[([]|\\b(?:${US_NETWORKS.join('|')}) .*\\b)([kw][a-z]{2,3})(?![a-z])`,
);

/** What panels and guides write in many ways, and how it's read. */
const READINGS: readonly (readonly [written: RegExp, read: string])[] = [
  // "قناة العربية", "Телеканал 360", but not "Первый телеканал HD", and "قناة 4" is no "4".
  [/(?<![\d\u0400-\u06ff] ?)(?:قناه|телеканал) (?!\d{0,2}(?: |$))/g, ''],
  // "TF1 (S)", but "HBO (W)" shows all three hours later.
  [/[([](?!w)[a-z][)\]]/g, ' '],
  // "TF1 Backup 2", "TF1 ALT"
  [
    /\b(?:(?:alt|backup|bkp?)(?:[ .-]*\d+)?|(?:feed|opt|option|server|source|vip)[ .-]+\d+)\b/g,
    ' ',
  ],
  // "TF1 H.265", "TF1 1080p50", "TF1 50 fps", "TF1 FULL HD", "TF1 HD+"
  [/\b(?:[hx][ .-]?26[45]|1080[ip]\d\d|\d+ ?(?:bit|fps)|5\.1|full[ -]?hd|hd ?\+(?! ?\d))/g, ' hd '],
  [CALL_SIGN_AND_CITY, '$2'],
  // "beIN Sports HD2", but there is a station "HD1"
  [/([^\s:|] [fu]?hd)(?=\d)/g, '$1 '],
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
/** "TF1 [Not 24/7]", "TF1 (Geo-blocked)", "TF1 (LIVE)", "TF1 (EVENTS ONLY)", but not the tag of "[VIP] TF1" */
const REMARK =
  /\[(?<=[^\s:|] {0,2}\[)[^\]]+\]|\((?:not 24|geo[ -]|offline|live\b|[^)]+ only\b)[^)]*\)/g;
const ULTRA_HD = /\bultra(?: ?hd\b|(?=[^\p{L}\p{N}]*$))/u;
/** "HBO [WEST]" and "ITV [+1]" show all at another time. */
const OTHER_TIME = /\b(?:east|w|west|pacific)\b|(?:\+|\bplus) ?\d/;

/** What a channel of a guide is called, in plain letters and signs: each way in which it may be read. */
export function textsOfGuideChannel(displayName: string): readonly string[] {
  const text = plainText(displayName);
  return [...readingsOf(text), ...callSignIn(text, CALL_SIGN_AND_CITY)];
}

/** The same of a live channel, the likeliest first: a remark may belong to the name. */
export function textsOfLiveChannel(name: string): readonly string[] {
  const text = plainText(name);
  const bare = text.replace(REMARK, (remark) => (tellsStation(remark) ? remark : ' '));
  // "V SPORT ULTRA HD" may be "V Sport", but not "V Sport 1".
  const counted = bare.replace(ULTRA_HD, ' #0 ');
  const shorter = [...new Set([bare, counted])].filter((each) => each !== text);
  // One call sign may stand for several networks.
  return [...readingsOf(text), ...callSignIn(text, CALL_SIGN), ...shorter.flatMap(readingsOf)];
}

/** It tells American stations: guides write the city beside it, so that "HBO (WEST)" is none of them. */
function callSignIn(text: string, pattern: RegExp): readonly string[] {
  const [, callSign] = pattern.exec(text) ?? [];
  return callSign ? [`call sign ${callSign}`] : [];
}

/** "France 24 [English]" is another station than "France 24". */
function tellsStation(remark: string): boolean {
  return OTHER_TIME.test(remark) || wordsOf(remark).some(isCountryOrLanguage);
}

function readingsOf(text: string): readonly string[] {
  const named = text.replace(PLUS_OF_NAME, '+ - ');
  return (named === text ? [text] : [text, named]).map((each) =>
    READINGS.reduce((read, [written, meant]) => read.replace(written, meant), each),
  );
}
