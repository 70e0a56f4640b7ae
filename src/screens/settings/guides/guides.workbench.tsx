import { useEffect, useState } from 'react';
import { connections } from '../../../app/connections.ts';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import { guideRefreshCoordinatorProvider } from '../../../indexing/guides/guide_refresh_coordinator.ts';
import { liveGroupChannelsProvider } from '../../../live/channels/live_group_channels.ts';
import { epgNowNextForChannelsProvider } from '../../../live/epg/epg_now_next_provider.ts';
import type { EpgProgramme } from '../../../live/epg/epg_programme.ts';
import { epgCoverageProvider } from '../../../live/epg/guide_providers.ts';
import { liveCatalogIndexProvider } from '../../../live/groups/live_catalog_index_provider.ts';
import { FilledButton } from '../../../orvy_design/controls/button.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { SettingsRow } from '../../../orvy_design/rows/settings_row.tsx';
import type { Host } from '../../../platform/host/host.ts';
import {
  overrideValue,
  ProviderContainer,
  type Reader,
} from '../../../platform/providers/providers.ts';
import { ProviderScope, useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { Column } from '../../../workbench/layout.tsx';
import { readStandInPanel } from '../../../workbench/stand_in_panel.ts';
import type { WorkbenchItem } from '../../../workbench/workbench_item.ts';
import { EpgCoverageCard } from './epg_coverage_card.tsx';

export const items: readonly WorkbenchItem[] = [
  { name: 'TV guide: now and next', render: ({ host }) => <GuideBench host={host} /> },
];

function GuideBench({ host }: { host: Host }) {
  // Made in the initialiser of the state, so that rendering again keeps the same container and
  // what it has loaded. A host that changes later is not taken over.
  const [providers] = useState(
    () => new ProviderContainer({ overrides: [...connections, overrideValue(hostProvider, host)] }),
  );
  // The bench made the container, so it also has to dispose of it when it goes.
  useEffect(() => () => providers.dispose(), [providers]);
  return (
    <ProviderScope container={providers}>
      <div style={{ height: '100%', overflow: 'auto' }}>
        <Column>
          <Coverage />
          <Groups />
        </Column>
      </div>
    </ProviderScope>
  );
}

function Coverage() {
  // The container itself is needed here, as the button reads providers on a press and not while
  // rendering.
  const providers = useProviders();
  const { value } = useProvider(epgCoverageProvider);
  return (
    <>
      <EpgCoverageCard stats={value} />
      <FilledButton onPressed={() => void readPanel(providers)}>
        Read the stand-in panel and its guide
      </FilledButton>
    </>
  );
}

async function readPanel(providers: Reader): Promise<void> {
  // Has to finish first, because the refresh is meant to include the guide that comes with the
  // panel.
  await readStandInPanel(providers);
  // Forced, so that each press asks for a refresh, even soon after the last.
  await providers.read(guideRefreshCoordinatorProvider).refreshAll({ force: true });
}

function Groups() {
  const { value } = useProvider(liveCatalogIndexProvider);
  // Draws nothing until the index has a value. The key is given twice because React keeps the prop
  // called key to itself.
  return value?.groups.map(({ key, name }) => <Group key={key} groupKey={key} name={name} />);
}

function Group({ groupKey, name }: { groupKey: string; name: string }) {
  const { value: channels = [] } = useProvider(liveGroupChannelsProvider(groupKey));
  // Asks for the whole group at once and gets a map by channel id, instead of one request per row.
  const { value: shown } = useProvider(epgNowNextForChannelsProvider(channels));
  return (
    <SectionCard title={name}>
      {channels.map((channel) => {
        // A channel that isn't in the map, or a map that isn't there yet, gives neither programme:
        // the title then ends in "nothing" and the subtitle stays away.
        const { current, next } = shown?.get(channel.id) ?? {};
        return (
          <SettingsRow
            key={channel.id}
            title={`${channel.name}: ${current ? programmeText(current) : 'nothing'}`}
            subtitle={next && `Next: ${programmeText(next)}`}
          />
        );
      })}
    </SectionCard>
  );
}

function programmeText({ title, start, end }: EpgProgramme): string {
  // The empty list of locales means the default of the browser, so 20:15 may also read 8:15 PM.
  // The short style leaves out the seconds.
  const [from, to] = [start, end].map((time) =>
    time.toLocaleTimeString([], { timeStyle: 'short' }),
  );
  return `${title} (${from} – ${to})`;
}
