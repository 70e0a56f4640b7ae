/*
 * Renders the section into the page with both providers replaced by fixed answers, one of which
 * throws. It checks that the other catalogues still show their titles and that the failing one
 * keeps its gap.
 */
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import {
  asyncProvider,
  override,
  overrideFamily,
  ProviderContainer,
} from '../../../platform/providers/providers.ts';
import { ProviderScope } from '../../../platform/providers/react.tsx';
import type { StremioMetaPreview } from '../client/stremio_meta_preview.ts';
import { stremioCatalogItemsProvider, stremioHomeCatalogsProvider } from './home_catalogs.ts';
import { StremioCatalogsSection } from './stremio_catalogs_section.tsx';

test('a catalogue that fails leaves the others, each with its gap below', async () => {
  const catalogs = ['tonight', 'broken', 'shows'].map((id) => ({
    sourceId: 's1',
    sourceName: 'Evening',
    catalog: { type: 'movie', id },
  }));
  const container = new ProviderContainer({
    overrides: [
      override(
        stremioHomeCatalogsProvider,
        asyncProvider(() => catalogs),
      ),
      overrideFamily(stremioCatalogItemsProvider, ({ catalogId }) =>
        asyncProvider<readonly StremioMetaPreview[]>(() => {
          // Puts the provider itself into an error, so the row gets no value at all and must fall
          // back to an empty list.
          if (catalogId === 'broken') throw new Error('HTTP 500');
          return [{ id: 'tt1', name: `Film of ${catalogId}` }];
        }),
      ),
    ],
  });
  const element = document.body.appendChild(document.createElement('div'));
  const root = createRoot(element);
  root.render(
    <ProviderScope container={container}>
      <StremioCatalogsSection
        surface="desktop"
        rail={({ sourceName }, films) =>
          films.map(({ id, name }) => (
            <p key={id} style={{ height: 100, margin: 0 }}>{`${sourceName}: ${name}`}</p>
          ))
        }
      />
    </ProviderScope>,
  );
  // Reads the page afresh at each poll, because rendering finishes some time after `render`
  // returns.
  const texts = () => [...element.querySelectorAll('p')].map(({ textContent }) => textContent);
  await expect.poll(texts).toEqual(['Evening: Film of tonight', 'Evening: Film of shows']);
  // Two films of 100 and three desktop gaps of 30 make 290; the broken catalogue adds only its
  // gap. This needs a browser with real layout.
  expect(element.offsetHeight).toBe(2 * 100 + 3 * 30);
  root.unmount();
});
