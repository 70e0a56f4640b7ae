import { createContext, useContext } from 'react';

/** Set around a page that is shown within the settings' own page, which scrolls and leads back itself. */
export const EmbeddedPageScope = createContext(false);

export function useIsEmbeddedPage(): boolean {
  return useContext(EmbeddedPageScope);
}
