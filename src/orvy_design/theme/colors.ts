/** A colour as designers write it here, alpha first (#AARRGGBB), in the order that browsers read. */
export function argb(color: `#${string}`): string {
  return `#${color.slice(3)}${color.slice(1, 3)}`;
}

/** The colour at a share of full opacity. */
export function withAlpha(color: string, alpha: number): string {
  return `${color.slice(0, 7)}${Math.round(alpha * 255)
    .toString(16)
    .padStart(2, '0')}`;
}

export const colors = {
  brandRed: argb('#FFD90416'),
  brandRedBright: argb('#FFEF1B2D'),
  brandRedDeep: argb('#FFD7002B'),
  ember: argb('#FF2E1313'),
  ink: argb('#FFF5F5F5'),
  pageTop: argb('#FF101119'),
  surfaceDeep: argb('#FF0D0F17'),
  pageBase: argb('#FF090B11'),
  surfaceCard: argb('#FF11131B'),
  surfaceScheme: argb('#FF12141D'),
  surfaceContainer: argb('#FF23242B'),
  panelFill: argb('#B20A0A0F'),
  formCardFill: argb('#FF16100F'),
  errorRed: argb('#FFFF5247'),
  warningAmber: argb('#FFFFB300'),
  successGreen: argb('#FF5BD18B'),
  schemeError: argb('#FFCF6679'),
  cardFill: argb('#E011131B'),
  sheetBarrier: argb('#CC090B11'),
  softWhite: argb('#B3FFFFFF'),
  faintWhite: argb('#66FFFFFF'),
  /** Sets a part of a page apart from what is around it. */
  boxFill: argb('#0AFFFFFF'),
  emptyArtwork: argb('#FF171923'),
} as const;
