const QUALITY_WORD =
  /(?<![a-z0-9])(\d{3,4}p|uhd|4k|hdr|bluray|blu-ray|web-?rip|web-?dl|hdrip|brrip|dvdrip|remux)(?![a-z0-9])/i;

/** The first word of a title that tells its quality, as written there: "1080p". */
export function qualityWordOf(title: string): string | undefined {
  return QUALITY_WORD.exec(title)?.[0];
}

const RESOLUTION_WORD = /(?<![a-z0-9])(?:\d{3,4}p|4k|uhd|fhd)(?![a-z0-9])/i;

/** The first one that tells how large the picture is: "1080p" of "Heat BluRay 1080p". */
export function resolutionWordOf(title: string): string | undefined {
  return RESOLUTION_WORD.exec(title)?.[0];
}
