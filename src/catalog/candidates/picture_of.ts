/** "👤 1080", "Seeders: 720", "4800 kbps" and "1480 MB" count other things. */
const COUNTS =
  /(?:[👤👥🌱🧲⬆🔼]\uFE0F?|\b(?:seed|peer)\p{L}*\W*)\s*[\d.,]+k?|[\d.,]+\s*(?:(?:[kmgt]i?b|[kmg]o|[km]bit)(?:ps|\/s)?\b|seed|peer)/giu;
const HEIGHT = /(?<!\d)(2160|1080|720|480)[pi]/i;
const NAME = /(?<![\p{L}\d])(?:(4k|u(?:ltra ?)?hd)|full ?hd|fhd)/iu;
const NUMBER = /(?<![\d.,])(2160|1080|720|480)(?![\d.,]*\d)/;

/** How large a picture is by a text about it, as "4K" or "1080p". */
export function pictureOf(text: string): string | undefined {
  const plain = text.replace(COUNTS, ' ');
  // "4K Remastered 1080p" was made of a larger one.
  const height = HEIGHT.exec(plain)?.[1] ?? heightNamed(plain) ?? NUMBER.exec(plain)?.[1];
  return height === '2160' ? '4K' : height && `${height}p`;
}

function heightNamed(text: string): string | undefined {
  const [name, isLargest] = NAME.exec(text) ?? [];
  return name && (isLargest ? '2160' : '1080');
}
