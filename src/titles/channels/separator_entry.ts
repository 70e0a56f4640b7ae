/** What sources draw lines and frame headings with. The hyphen is first, or it would stand for a range in a pattern. */
export const DRAWN_MARKS = '-#=*•|_~–—─━═│┃║┌┐└┘╔╗╚╝╬▬▎▌▐█▓▒░▀▄■●◆►◄▶◀▸➤▼▲★☆⭐✦✪❖«»<>';

const WHITE_SPACE = /\s/g;
const MARKS = new RegExp(`[${DRAWN_MARKS}]`, 'g');
const FRAMED_BY_MARKS = new RegExp(`^[${DRAWN_MARKS} ]{3,}.*[${DRAWN_MARKS} ]{3,}$`);

/** Whether an entry of a channel list is a drawn line or heading ("##### SPORTS #####"). */
export function isSeparatorEntry(name: string): boolean {
  const trimmed = name.trim();
  const visibleLength = trimmed.replace(WHITE_SPACE, '').length;
  const marks = trimmed.match(MARKS)?.length ?? 0;
  return marks * 2 > visibleLength || FRAMED_BY_MARKS.test(trimmed);
}
