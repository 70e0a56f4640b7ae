/*
 * Hands a registry down the tree and ties each view that reads it to the registry's location.
 */
import { createContext, useContext, useSyncExternalStore } from 'react';
import type { ReactNode } from 'react';
import type { TvFocusRegistry } from '../regions/tv_focus_registry.ts';

const RegistryContext = createContext<TvFocusRegistry | undefined>(undefined);

interface TvFocusRegistryScopeProps {
  readonly registry: TvFocusRegistry;
  readonly children: ReactNode;
}

export function TvFocusRegistryScope({ registry, children }: TvFocusRegistryScopeProps) {
  return <RegistryContext value={registry}>{children}</RegistryContext>;
}

/** The TV shell's registry; none outside of it. The view redraws when the location changes. */
export function useTvFocusRegistry(): TvFocusRegistry | undefined {
  const registry = useContext(RegistryContext);
  // The location serves only as the snapshot whose change causes a redraw, as the registry itself
  // stays the same object. Without a registry the snapshot stays undefined.
  useSyncExternalStore(registry?.subscribe ?? neverChanges, () => registry?.location);
  return registry;
}

/**
 * Defined once out here, since a new function on every render would make React subscribe again.
 */
function neverChanges(): () => void {
  return () => {};
}
