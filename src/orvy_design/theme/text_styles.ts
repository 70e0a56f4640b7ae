/** Text is this much larger on a TV, which is seen from afar. */
const TV_TEXT_SCALE = 1.15;

/**
 * The browser takes the first family it has, so the later names are fallbacks.
 */
const HEADLINE_FONT = "'Schibsted Grotesk Variable', 'SchibstedGrotesk', sans-serif";
const TEXT_FONT = "'Inter Variable', 'Inter', sans-serif";

export interface TextStyle {
  /** Logical pixels, scaled for the surface. */
  readonly size: number;
  readonly weight: number;
  /**
   * A multiple of the size, so it needs no scaling of its own.
   */
  readonly lineHeight: number;
  readonly family: string;
  /**
   * Logical pixels, the same on every surface: the TV scale doesn't touch it.
   */
  readonly letterSpacing: number;
}

/** Name, size, weight and line height. */
const SCALE = [
  ['displayLarge', 48, 900, 1.12],
  ['displayMedium', 40, 800, 1.16],
  ['displaySmall', 34, 800, 1.22],
  ['headlineLarge', 30, 800, 1.25],
  ['headlineMedium', 26, 700, 1.29],
  ['headlineSmall', 22, 700, 1.33],
  ['titleLarge', 18, 600, 1.27],
  ['titleMedium', 16, 600, 1.5],
  ['titleSmall', 14, 600, 1.43],
  ['bodyLarge', 16, 400, 1.5],
  ['bodyMedium', 14, 400, 1.43],
  ['bodySmall', 12, 400, 1.33],
  ['labelLarge', 14, 600, 1.43],
  ['labelMedium', 12, 600, 1.33],
  ['labelSmall', 11, 600, 1.45],
] as const;

/**
 * Taken from the table's literal names, which "as const" preserves; a new row extends this type by
 * itself.
 */
export type TextStyleName = (typeof SCALE)[number][0];

/**
 * Builds a fresh record from the table at each call. Sizes are left unrounded, so a scaled one may
 * carry floating-point noise.
 */
export function textStyles(isTv: boolean): Readonly<Record<TextStyleName, TextStyle>> {
  const scale = isTv ? TV_TEXT_SCALE : 1;
  const styles = SCALE.map(([name, size, weight, lineHeight]) => {
    // The name's beginning picks font and spacing, so renaming a row can change its look.
    const isHeadline = name.startsWith('display') || name.startsWith('headline');
    const style: TextStyle = {
      size: size * scale,
      weight,
      lineHeight,
      family: isHeadline ? HEADLINE_FONT : TEXT_FONT,
      letterSpacing: isHeadline ? -0.7 : 0,
    };
    return [name, style];
  });
  return Object.fromEntries(styles) as Record<TextStyleName, TextStyle>;
}
