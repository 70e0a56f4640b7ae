/*
 * Checks how the results view behaves while its two halves, titles and channels, answer at
 * different times. The search helper replaces both providers with promises that a test settles by
 * hand and renders the view in French for a phone. A test can thus hold one half back and look at
 * the page in between, which real lookups would not allow reliably.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { SourceAvailability } from '../../catalog/search/source_availability.ts';
import { sourceAvailabilityProvider } from '../../catalog/search/source_availability_provider.ts';
import { channelOf } from '../../live/catalog/testing/channels.ts';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { asyncProvider, overrideFamily } from '../../platform/providers/providers.ts';
import { withResolvers } from '../../platform/providers/with_resolvers.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { liveChannelsForQueryProvider } from './search_results.ts';
import { SearchResultsView } from './search_results_view.tsx';

const { host, render } = testRoot();

/** Both halves of a search, which answer when the test says so. */
function search() {
  const titles = withResolvers<SourceAvailability>();
  const channels = withResolvers<readonly LiveChannel[]>();
  // The overrides ignore the query they are asked for, so the view gets these promises whatever
  // form it passes on.
  const overrides = [
    overrideFamily(sourceAvailabilityProvider, () => asyncProvider(() => titles.promise)),
    overrideFamily(liveChannelsForQueryProvider, () => asyncProvider(() => channels.promise)),
  ];
  const view = <SearchResultsView query="lantern" surface="mobile" />;
  render(onPage(view, { surface: 'mobile', language: 'fr', overrides }));
  return { titles, channels };
}

/**
 * True for the full placeholder and for the one that stands for titles alone, as both contain the
 * busy element.
 */
const isLoading = () => host.querySelector('[aria-busy]') !== null;
const nothing = page.getByRole('heading', { name: 'Aucun résultat' });

test('channels show while the film database is still silent, and stay when it fails', async () => {
  const { titles, channels } = search();
  // The name "Ungrouped" stands for no group, and the page shows its own French words for that.
  channels.resolve([channelOf('1', { name: 'Ciné Lanterne', groupName: 'Ungrouped' })]);
  const channel = page.getByRole('button', { name: 'Ciné Lanterne' });
  await expect.element(channel).toHaveTextContent('Sans groupe');
  expect(isLoading()).toBe(true);
  // Rejected only after the channel is on the page, to prove that the late failure adds a message
  // and takes nothing away.
  titles.reject(new Error('No answer'));
  await expect.element(page.getByText('Recherche indisponible')).toBeVisible();
  await expect.element(channel).toBeVisible();
  expect(isLoading()).toBe(false);
});

test('versions of a channel are told apart', async () => {
  const { channels } = search();
  // Both lose the country mark but keep the quality, which is all that sets them apart. The titles
  // never answer in this test.
  channels.resolve(['┃FR┃ LANTERN FHD', '┃FR┃ LANTERN HD'].map((name) => channelOf(name)));
  for (const name of ['LANTERN FHD', 'LANTERN HD']) {
    await expect.element(page.getByRole('button', { name, exact: true })).toBeVisible();
  }
});

test('only both halves of the search together find nothing', async () => {
  const { titles, channels } = search();
  titles.resolve(SourceAvailability.empty);
  // Lets the empty answer arrive first; otherwise the checks below could pass merely because
  // neither half had answered.
  await titles.promise;
  await expect.poll(isLoading).toBe(true);
  await expect.element(nothing).not.toBeInTheDocument();
  // With the second empty answer the search is over, and only now may the page say that nothing
  // was found.
  channels.resolve([]);
  await expect.element(nothing).toBeVisible();
});
