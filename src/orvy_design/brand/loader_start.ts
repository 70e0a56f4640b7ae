import { createContext } from 'react';

/**
 * When the loaders inside of it began, on `document.timeline`: they move while `loaderFrameClock`
 * holds all others still.
 */
export const LoaderStartScope = createContext<number | undefined>(undefined);
