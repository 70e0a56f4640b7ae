/*
 * Runs the channel picker over a mounted page and clicks through it as a desktop viewer would.
 * `Player` selects a channel and opens the picker, while `onPick` hands out promises that the test
 * settles by hand. Settling one with true has to leave the dialog open, settling one with false
 * has to close it.
 */
import { useEffect } from 'react';
import { expect, test } from 'vitest';
import { page as browserPage } from 'vitest/browser';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import type { LiveCatalogDb } from '../../live/catalog/live_catalog_db.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { channelsOf } from '../../live/catalog/testing/channels.ts';
import { currentLiveChannelProvider } from '../../live/channels/current_live_channel.ts';
import {
  addZapHistoryEntryProvider,
  saveLastChannelProvider,
} from '../../live/history/live_history_use_cases.ts';
import { pickerOverrides } from '../../live/picker/testing/picker_overrides.ts';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { usePage } from '../../platform/navigator/use_page.ts';
import { asyncProvider, override, overrideValue } from '../../platform/providers/providers.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { testRoot } from '../../platform/testing/test_root.ts';
import { sourceRequestOptionsProvider } from '../../sources/adapters/source_request_options_provider.ts';
import { openLiveChannelPicker } from './open_live_channel_picker.ts';

const { render } = testRoot();
const news = channelsOf(3, 'News');

test('a desktop keeps the list open for the channels picked there, until one fails', async () => {
  const picked: { title: string; end: (isPlayed: boolean) => void }[] = [];
  // Each pick stays pending until the test calls its `end`, so the test decides when playback
  // succeeds or fails.
  const onPick = ({ title }: PlaybackRequest) =>
    new Promise<boolean>((end) => void picked.push({ title, end }));
  const Player = () => {
    const page = usePage();
    const providers = useProviders();
    useEffect(() => {
      // The picker gives up without a present channel, so one has to be selected before it is
      // opened.
      providers.read(currentLiveChannelProvider.notifier).select(news[0]!);
      if (page) void openLiveChannelPicker(providers, { page, onPick });
    }, [page, providers]);
    return null;
  };
  const overrides = [
    ...pickerOverrides(news),
    overrideValue(appSurfaceProvider, 'desktop'),
    overrideValue(liveCatalogDbProvider, {
      // Answers with the first channel whichever ids are asked for. The cast is needed because the
      // stub has just this one method.
      channelsByIds: async () => [news[0]],
    } as unknown as LiveCatalogDb),
    overrideValue(saveLastChannelProvider, async () => undefined),
    overrideValue(addZapHistoryEntryProvider, async () => undefined),
    override(
      sourceRequestOptionsProvider,
      asyncProvider(() => ({ userAgent: 'Orvy', timeoutMs: 1000 })),
    ),
  ];
  render(onPage(<Player />, { surface: 'desktop', overrides }));
  const list = browserPage.getByRole('dialog');
  const pick = async (name: string) => {
    await list.getByText(name, { exact: true }).click();
    // The request is built asynchronously, after its options are read, so the title has to be
    // polled for after the click.
    await expect.poll(() => picked.at(-1)?.title).toBe(name);
  };
  await pick('News 1');
  await pick('News 2');
  // Settled only after the second pick was made, which shows that a pending pick doesn't block the
  // list.
  picked[0]!.end(true);
  await expect.element(list).toBeVisible();
  // A false makes the picker abort the signal it gave to the panel, and with that the dialog goes.
  picked[1]!.end(false);
  await expect.element(list).not.toBeInTheDocument();
});
