/**
 * Turns a name and a size into the text of an SVG card; nothing is random, so the same arguments
 * give the same card.
 */
const COLOURS = ['#0b3954', '#2d6a4f', '#3c1642', '#7f4f24', '#134074', '#9a031e', '#3d405b'];

/** A logo or poster of our own: a coloured card with the first letters of the name. */
export function picture(name: string, width: number, height: number): string {
  // Adds up the UTF-8 bytes, so the name alone picks the colour: "A" is 65, and 65 % 7 takes the
  // third one.
  const sum = Buffer.from(name).reduce((total, byte) => total + byte, 0);
  const letters = name
    .split(' ')
    .map((word) => word.charAt(0))
    .join('')
    .slice(0, 2);
  // The shorter side sets the letters: 200 by 300 gives 84.
  const size = Math.round(Math.min(width, height) * 0.42);
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
  <rect width="100%" height="100%" rx="${Math.round(width / 12)}" fill="${COLOURS[sum % COLOURS.length]}"/>
  <circle cx="${width * 0.8}" cy="${height * 0.2}" r="${width * 0.35}" fill="#ffffff" opacity="0.12"/>
  <text x="50%" y="50%" dy="0.35em" text-anchor="middle" font-family="sans-serif" font-weight="700"
    font-size="${size}" fill="#ffffff">${letters}</text>
</svg>`;
}
