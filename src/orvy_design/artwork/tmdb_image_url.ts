const TMDB_IMAGE_ORIGIN = 'https://image.tmdb.org/';
/** The size and the file. Addresses also come by way of the web site. */
const TMDB_IMAGE_URL_PATTERN =
  /^https?:\/\/(?:image\.tmdb\.org|(?:www\.)?themoviedb\.org)\/t\/p\/([^/]+)\/+([^/].*)$/;

/** Widths in which the picture server has every picture. */
const WIDTHS = [500, 780, 1280];

/** The address of a file as the film database names it, in one of the sizes that its server has. */
export function tmdbImageUrl(size: string, path: string | undefined): string | undefined {
  return path ? `${TMDB_IMAGE_ORIGIN}t/p/${size}${path}` : undefined;
}

/** The address of a picture that is no larger than needed; `targetWidth` is in physical pixels. */
export function tmdbImageUrlForWidth(url: string, targetWidth = 0): string {
  const [, size, file] = TMDB_IMAGE_URL_PATTERN.exec(url) ?? [];
  if (!size || !file) return url;
  const width = targetWidth > 0 ? WIDTHS.find((known) => known >= targetWidth) : undefined;
  const wanted = size === 'original' && width ? `w${width}` : size;
  return `${TMDB_IMAGE_ORIGIN}t/p/${wanted}/${file}`;
}

/** Whether a smaller picture can be asked for. */
export function hasOriginalSize(url: string): boolean {
  return TMDB_IMAGE_URL_PATTERN.exec(url)?.[1] === 'original';
}

export function imageRequestHeaders(url: string): Readonly<Record<string, string>> | undefined {
  return url.startsWith(TMDB_IMAGE_ORIGIN) ? { Accept: 'image/webp,image/*;q=0.8' } : undefined;
}
