/*
 * Lays out the home catalogues one below the other and leaves the drawing of each to the `rail`
 * function of the screen. The section reads the list of rows, and each row then reads its own
 * titles, so titles that arrive late or fail concern only their row. While no rows are known,
 * nothing is drawn.
 */
import type { ReactNode } from 'react';
import type { AppSurface } from '../../../core/environment/app_surface.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import type { StremioMetaPreview } from '../client/stremio_meta_preview.ts';
import {
  itemsKeyOf,
  stremioCatalogItemsProvider,
  type StremioHomeCatalog,
  stremioHomeCatalogsProvider,
} from './home_catalogs.ts';

/** Draws the titles of a catalogue, as the screen wants them: none until they have come. */
export type RailBuilder = (
  homeCatalog: StremioHomeCatalog,
  items: readonly StremioMetaPreview[],
) => ReactNode;

export interface StremioCatalogsSectionProps {
  readonly surface: AppSurface;
  readonly rail: RailBuilder;
}

/** The catalogues of the user's addons, one below the other. */
export function StremioCatalogsSection({ surface, rail }: StremioCatalogsSectionProps) {
  const { value: catalogs = [] } = useProvider(stremioHomeCatalogsProvider);
  const paddingBottom = surface === 'desktop' ? 30 : 28;
  return catalogs.map((homeCatalog) => {
    // All three parts go into the key, since two addons may offer the same type and id. JSON keeps
    // the borders between the parts, which plain joining would blur.
    const { sourceId, catalog } = homeCatalog;
    return (
      <div key={JSON.stringify([sourceId, catalog.type, catalog.id])} style={{ paddingBottom }}>
        <StremioCatalogRow homeCatalog={homeCatalog} rail={rail} />
      </div>
    );
  });
}

interface StremioCatalogRowProps {
  readonly homeCatalog: StremioHomeCatalog;
  readonly rail: RailBuilder;
}

/**
 * A component of its own, because a hook cannot be called in a loop whose length changes.
 */
function StremioCatalogRow({ homeCatalog, rail }: StremioCatalogRowProps) {
  const { value: items = [] } = useProvider(stremioCatalogItemsProvider(itemsKeyOf(homeCatalog)));
  return rail(homeCatalog, items);
}
