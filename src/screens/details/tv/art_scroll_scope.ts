import { createContext } from 'react';

/** Hears how far a page has scrolled, so that the picture behind it scrolls along. */
export const ArtScrollScope = createContext<(offset: number) => void>(() => {});
