const LEADING = /^[\s#*=~_·•|\-–—]+/;
// Starts only where a run of ornaments starts: a name full of blanks would take for ever.
const TRAILING = /(?<![\s#*=~_·•|\-–—])[\s#*=~_·•|\-–—]+$/;
const WIDE_GAP = /\s{2,}/g;

/** The name of a channel without the ornaments around it; one made of ornaments alone stays. */
export function trimChannelDecorations(name: string): string {
  const trimmed = name.trim();
  const bare = trimmed.replace(LEADING, '').replace(TRAILING, '').replace(WIDE_GAP, ' ').trim();
  return bare || trimmed;
}
