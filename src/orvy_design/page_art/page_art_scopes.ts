/*
 * Hands the two art registries down the React tree, with undefined where no provider stands above,
 * so callers must cope with having none.
 */
import { createContext, useContext } from 'react';
import type { BackdropArtRegistry } from './backdrop_art_registry.ts';
import type { TvAmbientRegistry } from './tv_ambient_registry.ts';

/**
 * Readers re-render when the registry is replaced, not when its contents change; for that they
 * subscribe.
 */
export const BackdropArtRegistryScope = createContext<BackdropArtRegistry | undefined>(undefined);
export const TvAmbientRegistryScope = createContext<TvAmbientRegistry | undefined>(undefined);

/** None outside of the TV's shell. */
export function useBackdropArtRegistry(): BackdropArtRegistry | undefined {
  return useContext(BackdropArtRegistryScope);
}

/** None outside of the TV's shell. */
export function useTvAmbientRegistry(): TvAmbientRegistry | undefined {
  return useContext(TvAmbientRegistryScope);
}
