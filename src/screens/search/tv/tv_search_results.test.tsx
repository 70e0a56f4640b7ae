import { expect, test } from 'vitest';
import type { ScoredSearchItem } from '../../../catalog/search/source_availability.ts';
import { sourceAvailabilityProvider } from '../../../catalog/search/source_availability_provider.ts';
import { entryOf } from '../../../catalog/search_index/testing/entries.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import {
  asyncProvider,
  overrideFamily,
  streamProvider,
} from '../../../platform/providers/providers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { liveChannelsForQueryProvider } from '../search_results.ts';
import { TvSearchResults } from './tv_search_results.tsx';

const { host, render } = testRoot();

/** A film of a source, as it is called with and without the film database. */
function found(title: string, key: string): ScoredSearchItem {
  const item = { key, title, overview: '', provider: 'tmdb', genreIds: [] };
  return {
    item: { ...item, mediaType: 'movie' },
    localCount: 1,
    languageCodes: new Set(),
    multiLanguage: false,
    pickedEntry: entryOf(title, { id: title }),
  };
}

test('a card keeps the focus when the film database says late which film it is', async () => {
  let tell: (movies: readonly ScoredSearchItem[]) => void = () => undefined;
  const overrides = [
    overrideFamily(liveChannelsForQueryProvider, () => asyncProvider(() => [])),
    overrideFamily(sourceAvailabilityProvider, () =>
      streamProvider((_, publish) => {
        tell = (movies) => publish({ movies, series: [] });
      }),
    ),
  ];
  render(onPage(<TvSearchResults query="lamp" isStale={false} />, { surface: 'tv', overrides }));
  tell([found('Lamp', 'local:Lamp'), found('Grey Lamp', 'local:Grey Lamp')]);
  const card = () => host.querySelectorAll<HTMLElement>('[data-focus-id]');
  await expect.poll(() => card().length).toBe(2);
  card()[1]!.focus();
  tell([found('Grey Lamp', 'movie:7'), found('Lamp', 'local:Lamp')]);
  await expect.poll(() => card()[0]?.dataset['focusId']).toBe('search:movie:7');
  expect(document.activeElement).toBe(card()[0]);
});
