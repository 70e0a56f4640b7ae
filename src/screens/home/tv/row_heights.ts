import { textStyles } from '../../../orvy_design/theme/text_styles.ts';

const { bodyMedium, bodySmall } = textStyles(true);
/** Titles have a line each below the picture, and a second one for what is said of them. */
const TEXTS = 1.6 * (bodyMedium.size + bodySmall.size) + 2;

export const titleCardRailHeight = 265 + TEXTS;
export const continueRailHeight = 150.625 + TEXTS + 16;
export const topTenRailHeight = 241;
