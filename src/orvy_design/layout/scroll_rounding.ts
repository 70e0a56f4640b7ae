/** Sizes are read in whole pixels and places in fractions: an end may seem to lie so far behind where scrolling stops. */
export const SCROLL_ROUNDING_PX = 2;
