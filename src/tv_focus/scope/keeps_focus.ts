/** Marks an element that answers to the arrows and steps itself: they don't lead away from it. */
export const KEEPS_FOCUS = 'data-keeps-focus';
