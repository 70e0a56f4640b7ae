/** "👤 1080", "Seeders: 720", "4800 kbps" and "1480 MB" count other things. */
const COUNTS =
  /(?:[👤👥🌱🧲⬆🔼]\uFE0F?|\b(?:seed|peer)\p{L}*\W*)\s*[\d.,]+k?|(?<![\d.,])[\d.,]+\s*(?:(?:[kmgt]i?b|[kmg]o|[km]bit)(?:ps|\/s)?\b|seed|peer)/giu;
const HEIGHT = /(?<!\d)(2160|1080|720|480)[pi]/i;
const NAME = /(?<![\p{L}\d])(?:(4k|u(?:ltra ?)?hd)|full ?hd|fhd)/iu;
/** "2019.1080.WEB", but not "12.480". */
const NUMBER = /(?<!\d|\b\d{1,3}[.,])(2160|1080|720|480)(?![.,]?\d)/;
/** "1920x804": the height of a film that is wider than the screen tells less. */
const WIDTH = /(?<!\d)(\d{3,4}) ?[x×] ?\d{3,4}(?!\d)/;

/** How large a picture is by a text about it, as "4K" or "1080p". */
export function pictureOf(text: string): string | undefined {
  const plain = text.replace(COUNTS, ' ');
  // "4K Remastered 1080p" was made of a larger one.
  const height =
    HEIGHT.exec(plain)?.[1] ??
    heightFor(Number(WIDTH.exec(plain)?.[1])) ??
    heightNamed(plain) ??
    NUMBER.exec(plain)?.[1];
  return height === '2160' ? '4K' : height && `${height}p`;
}

function heightFor(width: number): string | undefined {
  if (width > 2560) return '2160';
  if (width > 1280) return '1080';
  if (width > 1024) return '720';
  return width > 0 ? '480' : undefined;
}

function heightNamed(text: string): string | undefined {
  const [name, isLargest] = NAME.exec(text) ?? [];
  return name && (isLargest ? '2160' : '1080');
}
