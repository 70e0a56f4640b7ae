const STARS = '★☆⭐✦✪❖';
/** The hyphen is first, or it would stand for a range in a pattern. */
const OTHER_MARKS = '-#=*•|_~–—─━═│┃║┌┐└┘╔╗╚╝╬▬▎▌▐█▓▒░▀▄■●◆►◄▶◀▸➤▼▲«»<>';
/** What sources draw lines and frame headings with. */
export const DRAWN_MARKS = `${OTHER_MARKS}${STARS}`;

const WHITE_SPACE = /\s/g;
const MARKS = new RegExp(`[${DRAWN_MARKS}]`, 'g');
const MARKS_BUT_STARS = new RegExp(`[${OTHER_MARKS}]`, 'g');
const BEGINS_WITH_STARS = new RegExp(`^[^\\p{L}\\p{N}]*[${STARS}]`, 'u');
const FRAMED_BY_MARKS = new RegExp(`^[${DRAWN_MARKS} ]{3,}.*[${DRAWN_MARKS} ]{3,}$`);

/** Whether an entry of a channel list is a drawn line or heading ("##### SPORTS #####"). */
export function isSeparatorEntry(name: string): boolean {
  const trimmed = name.trim();
  const visibleLength = trimmed.replace(WHITE_SPACE, '').length;
  // Stars that only stand behind a name praise it: "M6 ★★★".
  const counted = BEGINS_WITH_STARS.test(trimmed) ? MARKS : MARKS_BUT_STARS;
  const marks = trimmed.match(counted)?.length ?? 0;
  return marks * 2 > visibleLength || FRAMED_BY_MARKS.test(trimmed);
}
