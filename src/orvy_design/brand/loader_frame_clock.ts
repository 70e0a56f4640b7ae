import { motionValue } from 'motion';

/**
 * While it holds a time (of `document.timeline`, in milliseconds), all brand loaders stand still
 * there: whoever takes over the screen can go on from the same picture.
 */
export const loaderFrameClock = motionValue<number | undefined>(undefined);
