/*
 * Turns colours, text styles, radii and curves into one flat table of CSS custom properties for a
 * TV or any other surface. The text styles are computed once per theme and serve both as plain
 * numbers for code and as the source of the font properties, so the two agree.
 */
import { curves } from '../../platform/animation/curves.ts';
import { colors, withAlpha } from './colors.ts';
import { textStyles, type TextStyle, type TextStyleName } from './text_styles.ts';

/** Corner radii in logical pixels. */
export const radii = { banner: 10, input: 14, card: 18, panel: 24, pill: 999 } as const;

const FOCUS_RING_WIDTH = 2.5;

export interface AppTheme {
  readonly isTvLayout: boolean;
  readonly textStyles: Readonly<Record<TextStyleName, TextStyle>>;
  /** All tokens as custom properties: `--brand-red`, `--body-medium` for `font`, `--radius-card`. */
  readonly variables: Readonly<Record<`--${string}`, string>>;
}

export function buildAppTheme(isTvLayout: boolean): AppTheme {
  const styles = textStyles(isTvLayout);
  // Colours and text styles share the unprefixed names, and a later pair replaces an earlier one
  // of the same name, so their keys must differ. Off a TV, bodyMedium gives "--body-medium"
  // starting with "400 14px/1.43"; its spacing gets a property of its own, since the font
  // shorthand can't hold it.
  const variables = [
    ...Object.entries(colors).map(([name, color]) => [dashed(name), color]),
    ...Object.entries(styles).flatMap(([name, style]) => [
      [dashed(name), `${style.weight} ${style.size}px/${style.lineHeight} ${style.family}`],
      [`${dashed(name)}-spacing`, `${style.letterSpacing}px`],
    ]),
    ...Object.entries(radii).map(([name, radius]) => [`--radius-${name}`, `${radius}px`]),
    ...Object.entries(curves).map(([name, curve]) => [
      `--curve${dashed(name).slice(1)}`,
      `cubic-bezier(${curve.join(', ')})`,
    ]),
    ['--focus-ring-width', `${FOCUS_RING_WIDTH}px`],
    ['--hover-tint', withAlpha('#FFFFFF', 0.08)],
    // A TV draws its own rings; elsewhere the focused control is tinted.
    ['--focus-tint', isTvLayout ? 'transparent' : withAlpha(colors.brandRed, 0.28)],
    ['--press-tint', isTvLayout ? 'transparent' : withAlpha(colors.brandRed, 0.18)],
  ];
  return {
    isTvLayout,
    textStyles: styles,
    variables: Object.fromEntries(variables) as AppTheme['variables'],
  };
}

/** "brandRed" becomes "--brand-red". */
function dashed(name: string): string {
  // Works on camel case that starts small: a leading capital would give a third hyphen.
  return `--${name.replaceAll(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`)}`;
}
