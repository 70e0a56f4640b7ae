/*
 * Draws pictures as SVG at the moment they are asked for. The file name carries what is needed:
 * its kind sets the shape, its number finds the title, and the whole name sets the colours of a
 * scene. The size in the path changes width and height but not the drawing, whose view is 100
 * units wide.
 */
import type { ReceivedRequest, Answer, StandInServer } from '../stand_in_server.ts';
import { databaseTitles } from './database_titles.ts';

const ORIGINAL_WIDTH = 2000;
const HEIGHT_SHARES: Readonly<Record<string, number>> = { poster: 1.5, portrait: 1.5, logo: 0.18 };
const FILM_HEIGHT_SHARE = 9 / 16;

/** The server for the pictures of films and series, in any size that is asked for. */
export function serveFilmPictures(server: StandInServer): StandInServer {
  return server.serve(/^\/t\/p\/(w\d+|original)\/[^/]+$/, pictureAnswer);
}

export function pictureAnswer({ path }: Pick<ReceivedRequest, 'path'>): Answer {
  // "/t/p/w500/still_421005_1_2.jpg" gives "w500", "still" and "421005"; what follows the number
  // is passed over here.
  const [, size = '', kind = '', number = ''] = /\/(\w+)\/([a-z]+)_(\d+)[^/]*$/.exec(path) ?? [];
  const width = size === 'original' ? ORIGINAL_WIDTH : Number(size.slice(1));
  // A poster at w500 is 750 high; kinds without an entry, such as backdrop and still, get 9/16 of
  // the width.
  const height = Math.round(width * (HEIGHT_SHARES[kind] ?? FILM_HEIGHT_SHARE));
  const title = databaseTitles.find((known) => known.number === Number(number))?.title ?? '';
  // The name says JPEG, as it does there.
  const content = kind === 'logo' ? logo(title) : scene(path, kind === 'poster' ? title : '');
  return {
    headers: { 'content-type': 'image/svg+xml' },
    body: `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 100 ${Math.round((100 * height) / width)}" preserveAspectRatio="xMidYMid slice">${content}</svg>`,
  };
}

function logo(title: string): string {
  return `<text x="0" y="13" font-family="serif" font-weight="700" font-size="${Math.min(15, 1.15 * fontSize(title))}" fill="#fff">${escaped(title)}</text>`;
}

/** A sky, a sun and two rows of hills, in colours that follow from the name. */
function scene(path: string, title: string): string {
  // Without the folders, so that one picture has the same colours in each size.
  const file = path.slice(path.lastIndexOf('/'));
  const seed = Buffer.from(file).reduce((sum, byte) => (sum * 31 + byte) % 9973, 7);
  const hue = seed % 360;
  const hills = (base: number, light: number): string =>
    `<path d="M0 ${base} Q ${20 + (seed % 20)} ${base - 18} 45 ${base - 4} T 100 ${base - 8} V 160 H 0 Z" fill="hsl(${hue + 30} 45% ${light}%)"/>`;
  return `<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="hsl(${hue} 55% 22%)"/><stop offset="1" stop-color="hsl(${hue + 50} 70% 62%)"/></linearGradient></defs>
<rect width="100" height="160" fill="url(#sky)"/>
<circle cx="${20 + (seed % 60)}" cy="28" r="${6 + (seed % 7)}" fill="#fff3d6" opacity="0.9"/>
${hills(50, 30)}${hills(62, 16)}
<text x="50" y="128" text-anchor="middle" font-family="serif" font-weight="700" font-size="${fontSize(title)}" fill="#fff">${escaped(title)}</text>`;
}

/** So that it fits the width. */
function fontSize(title: string): number {
  // 20 letters give 8, and up to 11 letters get the full 14. The inner max keeps an empty title
  // from dividing by zero.
  return Math.min(14, 160 / Math.max(1, title.length));
}

function escaped(text: string): string {
  // The "&" must go first, or the one that the second step writes would be escaped again.
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
}
