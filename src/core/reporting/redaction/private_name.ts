/** Nobody sees it, and no name holds it. */
const MARK = '\u2063';
const MARKED = new RegExp(`${MARK}[^${MARK}]*(?:${MARK}|$)`, 'g');

/** Of a title, a channel, its file or a source, for a printed line: the log here keeps it, crash reports lose it. */
export function privateName(name: string): string {
  return MARK + name.replaceAll(MARK, '') + MARK;
}

export function dropPrivateNames(text: string): string {
  return text.replace(MARKED, '[name]');
}
