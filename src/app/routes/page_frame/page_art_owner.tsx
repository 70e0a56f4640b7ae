/*
 * Registers the page with the backdrop registry as an owner without art, together with the page's
 * animation, for as long as it is mounted.
 */
import { type ReactNode, useEffect } from 'react';
import { useBackdropArtRegistry } from '../../../orvy_design/page_art/page_art_scopes.ts';
import { usePageAnimation } from '../../../platform/navigator/use_page.ts';

/** Keeps art of the pages below from showing behind this one. */
export function PageArtOwner({ children }: { children: ReactNode }) {
  const registry = useBackdropArtRegistry();
  const animation = usePageAnimation();
  useEffect(() => {
    // A fresh object serves as identity, so the cleanup removes just this registration.
    const owner = {};
    registry?.register(owner, undefined, animation);
    return () => registry?.unregister(owner);
  }, [registry, animation]);
  return children;
}
