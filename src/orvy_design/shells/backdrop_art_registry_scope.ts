import { createContext, useContext } from 'react';
import type { ReadableAnimation } from '../../platform/animation/animation.ts';

/** Where pages on a TV say what art lies behind them. */
export interface BackdropArtRegistrar {
  /** Without art the backdrop stays plain while the page is on top. */
  register(owner: object, art: undefined, pageAnimation: ReadableAnimation): void;
  unregister(owner: object): void;
}

export const BackdropArtRegistryScope = createContext<BackdropArtRegistrar | undefined>(undefined);

/** None outside of the TV's shell. */
export function useBackdropArtRegistry(): BackdropArtRegistrar | undefined {
  return useContext(BackdropArtRegistryScope);
}
