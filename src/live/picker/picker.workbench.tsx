/*
 * Offers a workbench page that opens the live channel picker on a short and a long group. A
 * provider container is made from the given host and surface, and the catalogue is filled through
 * it before a button for each group appears. The order of filling matters: the source is stored,
 * its channels are written, the list of sources is reloaded, and at last the index is awaited.
 */
import { useEffect, useState } from 'react';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { FilledButton } from '../../orvy_design/controls/button.tsx';
import { usePage } from '../../platform/navigator/use_page.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { ProviderScope, useProviders } from '../../platform/providers/react.tsx';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { InRouter } from '../../workbench/in_router.tsx';
import type { WorkbenchItem, WorkbenchSurroundings } from '../../workbench/workbench_item.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { channelOf, replaceBy } from '../catalog/testing/channels.ts';
import { liveCatalogIndexProvider } from '../groups/live_catalog_index_provider.ts';
import { showLiveChannelPickerPanel } from './panel/show_live_channel_picker_panel.tsx';

const SOURCE = sourceOf('workbench_lists');
/**
 * Each size is the number of channels and, as text, also the key and name of its group, so no two
 * may be equal.
 */
const GROUP_SIZES = [20, 2000];

export const items: readonly WorkbenchItem[] = [
  { name: 'Lists of live channels', render: (bench) => <Lists {...bench} /> },
];

function Lists({ host, surface }: WorkbenchSurroundings) {
  // Made in the state's initializer, so that the container and what its providers hold outlast a
  // new render. A host or surface that changes later doesn't reach it.
  const [providers] = useState(
    () =>
      new ProviderContainer({
        overrides: [overrideValue(hostProvider, host), overrideValue(appSurfaceProvider, surface)],
      }),
  );
  return (
    <ProviderScope container={providers}>
      <InRouter>
        <Choice />
      </InRouter>
    </ProviderScope>
  );
}

function Choice() {
  const providers = useProviders();
  const page = usePage();
  const [isReady, setIsReady] = useState(false);
  useEffect(() => {
    const fill = async (): Promise<void> => {
      const sources = providers.read(sourcesRepositoryProvider);
      // A source that is already stored is left as it is; only its channels are written again.
      if (!(await sources.findById(SOURCE.id))) await sources.upsertSource(SOURCE);
      // Both groups are written in one call, 20 + 2000 = 2020 channels, since they belong to the
      // same source.
      await replaceBy(
        providers.read(liveCatalogDbProvider),
        GROUP_SIZES.flatMap(groupOf),
        SOURCE.id,
      );
      await providers.read(sourcesNotifierProvider.notifier).reloadList();
      // The buttons wait for the index, so that the panel finds its groups as soon as it opens.
      await providers.read(liveCatalogIndexProvider.future);
      setIsReady(true);
    };
    // An effect may not return a promise, so the work is started and let go. If a step fails,
    // isReady stays false and no button appears.
    void fill();
  }, [providers]);
  // The panel needs a page to open on, so the buttons wait for that as well.
  if (!isReady || !page) return null;
  return (
    <div style={{ display: 'grid', placeContent: 'center', gap: 12, height: '100%' }}>
      {GROUP_SIZES.map((size) => (
        <FilledButton
          key={size}
          onPressed={() => void showLiveChannelPickerPanel(page, { initialGroupKey: `${size}` })}
        >
          A group of {size}
        </FilledButton>
      ))}
    </div>
  );
}

function groupOf(size: number) {
  // Names count from 0 and channel numbers from 1: the group of 20 runs from "Channel 20-0" with
  // number 1 to "Channel 20-19" with number 20.
  return Array.from({ length: size }, (_, index) =>
    channelOf(`Channel ${size}-${index}`, {
      sourceId: SOURCE.id,
      groupName: `${size}`,
      groupKey: `${size}`,
      channelNumber: index + 1,
    }),
  );
}
