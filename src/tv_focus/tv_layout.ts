import { createContext, useContext } from 'react';

export const TvLayoutContext = createContext(false);

/** Whether pages are laid out for a TV and its remote. */
export function useIsTvLayout(): boolean {
  return useContext(TvLayoutContext);
}
