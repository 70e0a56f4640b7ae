/*
 * Supplies the measures, colours and timings with which a native player draws the side rail. Each
 * call builds a new object from constants, using two small helpers for lists of Real and for
 * colours. The member names are the contract with the player that reads them, so renaming one here
 * changes what it finds.
 */
import { type JsonValue, Real } from '../payload/json_text.ts';

/** How the app's side rail looks and moves, for players that draw it themselves. In logical pixels. */
export function nativeRailVisualTokens(): Readonly<Record<string, JsonValue>> {
  // Sizes, curves, intervals and scales are wrapped in Real, even whole ones such as 80, while
  // durations, the font weight and colours are plain whole numbers. A new member should follow the
  // same split, as the type of a number is part of what is written.
  return {
    collapsedWidth: new Real(80),
    expandedWidth: new Real(268),
    railColor: colorToArgbInt('E6000000'),
    selectedFill: colorToArgbInt('33D90416'),
    iconColorSelected: colorToArgbInt('FFFFFFFF'),
    iconColorResting: colorToArgbInt('B3FFFFFF'),
    paddingCollapsed: reals(16, 30, 16, 30),
    paddingExpanded: reals(48, 30, 22, 30),
    logoHeight: new Real(34),
    logoGap: new Real(34),
    logoPaddingExpanded: new Real(18),
    rowGap: new Real(12),
    rowRadius: new Real(22),
    rowPaddingHorizontalCollapsed: new Real(6),
    rowPaddingHorizontalExpanded: new Real(18),
    rowPaddingVerticalCollapsed: new Real(10),
    rowPaddingVerticalExpanded: new Real(16),
    iconSizeCollapsed: new Real(24),
    iconSizeExpanded: new Real(22),
    rowLabelGapExpanded: new Real(14),
    labelFontSize: new Real(20.7),
    labelFontWeight: 700,
    profileTileSize: new Real(48),
    profileAvatarSize: new Real(32),
    profileTilePadding: new Real(8),
    profileTileRadius: new Real(22),
    profileTileFill: colorToArgbInt('0FFFFFFF'),
    profileLabelGapExpanded: new Real(14),
    profileLabelFontSize: new Real(16.099999999999998),
    profilePaddingLeftExpanded: new Real(10),
    expandDurationMs: 320,
    collapseDurationMs: 260,
    expandCurve: reals(0.4, 0, 0.2, 1),
    labelOpacityInterval: reals(0.2, 0.7),
    labelSlideInterval: reals(0.15, 0.65),
    labelSlideFrom: new Real(0.15),
    wordmarkAspect: new Real(2.042016806722689),
    wordmarkOpacityInterval: reals(0.35, 0.85),
    wordmarkSlideInterval: reals(0.3, 0.9),
    wordmarkSlideFrom: new Real(-0.08),
    markOpacityInterval: reals(0.1, 0.55),
    markScaleInterval: reals(0, 0.55),
    markScaleTo: new Real(0.75),
    edgeColor: colorToArgbInt('14FFFFFF'),
    edgeWidth: new Real(1),
    spillColor: colorToArgbInt('CC000000'),
    spillDurationMs: 220,
  };
}

/**
 * Keeps the order of its arguments, which carries the meaning in paddings, curves and intervals.
 */
function reals(...values: readonly number[]): readonly Real[] {
  return values.map((value) => new Real(value));
}

/** A colour's eight digits, alpha first, as a signed number of 32 bits. */
function colorToArgbInt(digits: string): number {
  // The | 0 folds the value into the signed range: E6000000 is read as 3858759680 and becomes
  // -436207616. An alpha below 80 leaves the number positive and unchanged. Without it, colours
  // with a higher alpha would not fit a signed 32-bit integer.
  return Number.parseInt(digits, 16) | 0;
}
