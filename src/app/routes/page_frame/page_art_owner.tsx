import { type ReactNode, useEffect } from 'react';
import { useBackdropArtRegistry } from '../../../orvy_design/shells/backdrop_art_registry_scope.ts';
import { usePageAnimation } from '../../../platform/navigator/use_page.ts';

/** Keeps art of the pages below from showing behind this one. */
export function PageArtOwner({ children }: { children: ReactNode }) {
  const registry = useBackdropArtRegistry();
  const animation = usePageAnimation();
  useEffect(() => {
    const owner = {};
    registry?.register(owner, undefined, animation);
    return () => registry?.unregister(owner);
  }, [registry, animation]);
  return children;
}
