const ADULT_WORDS =
  /(^|[^a-z0-9])(x{3,}|adult|adults|adulte|adultes|porn|porno|pornographie|hardcore|[eé]rotic|[eé]rotique|[eé]rotik|er[oó]tico|sex|sexe|fetish|hentai|nsfw|xrated|milf|brazzers|onlyfans|18\+|\+18|18\||\+18\|)([^a-z0-9]|$)/i;

/** Whether the name of a channel, group or title says that it is for adults. */
export function looksAdult(text: string | undefined): boolean {
  return text !== undefined && ADULT_WORDS.test(text);
}
