/*
 * Mounts the search results in a browser next to an input that sets their query, and checks that a
 * new text brings the grid back to its first result.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { channelsOf } from '../../../live/catalog/testing/channels.ts';
import { liveChannelSearchProvider } from '../../../live/channels/live_channel_search.ts';
import { pickerOverrides } from '../../../live/picker/testing/picker_overrides.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { asyncProvider, overrideFamily } from '../../../platform/providers/providers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { LiveTheaterSearchResults } from './live_theater_search_results.tsx';

const { render } = testRoot();

test('another text shows its results from the first one on', async () => {
  const Results = () => {
    const [query, setQuery] = useState('news');
    return (
      <>
        <input onChange={({ target }) => setQuery(target.value)} />
        <LiveTheaterSearchResults query={query} onPicked={() => undefined} />
      </>
    );
  };
  // Each text finds 90 channels named after it, enough that 'news 80' has to be scrolled to.
  const overrides = [
    ...pickerOverrides([]),
    overrideFamily(liveChannelSearchProvider, (text) => asyncProvider(() => channelsOf(90, text))),
  ];
  render(onPage(<Results />, { surface: 'desktop', overrides }));
  const named = (name: string) => page.getByText(name, { exact: true });
  await expect.element(named('news 0')).toBeInViewport();
  named('news 80').element().scrollIntoView();
  // Makes sure the grid has really moved; otherwise the last expectation could pass without any
  // reset.
  await expect.element(named('news 0')).not.toBeInViewport();
  // Only the query changes, so the results stay mounted and have to reset their scroll position
  // themselves.
  await page.getByRole('textbox').fill('sport');
  await expect.element(named('sport 0')).toBeInViewport();
});
