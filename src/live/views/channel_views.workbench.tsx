/*
 * Supplies the workbench with three entries that show live channels in lists, the sheets opened
 * from them, and the tuning screen. The list and sheet entries draw on the same sample channels
 * and programmes, built once when the module loads. Programme times are set relative to that
 * moment, so one programme is on air and the other still to come, whatever the time of day.
 */
import { FilledButton } from '../../orvy_design/controls/button.tsx';
import { Address } from '../../platform/address/address.ts';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { InRouter } from '../../workbench/in_router.tsx';
import { Column, Row } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { channelOf } from '../catalog/testing/channels.ts';
import type { EpgProgramme } from '../epg/epg_programme.ts';
import { ChannelLogoBox } from './channel_logo_box.tsx';
import { showGuideBindingSheet } from './guide_binding_sheet.tsx';
import { LiveChannelRow } from './live_channel_row.tsx';
import { LiveDiscoveryTile } from './live_discovery_tile.tsx';
import { LiveTuningPlaceholder } from './live_tuning_placeholder.tsx';
import { showProgrammeDetailsSheet } from './programme_details_sheet.tsx';

export const items: readonly WorkbenchItem[] = [
  { name: 'Live channels in lists', render: () => <Channels /> },
  {
    name: 'Live channel sheets',
    // The sheets need a router, which Sheets gets through useRouter, so this entry is wrapped in
    // InRouter while the other two are not.
    render: () => (
      <InRouter>
        <Sheets />
      </InRouter>
    ),
  },
  { name: 'Live tuning', render: () => <LiveTuningPlaceholder /> },
];

const HOUR_MS = 3_600_000;
/** On the media server of the stand-in partners that `npm run workbench` starts. */
const logoUrl = Address.parse('http://127.0.0.1:47810/logo/Harbour%20News.svg');

/**
 * Each entry brings out another case: the first has a logo, a group and a source, the second a
 * number but no logo, the third a name too long for its row. Their order matters, because nowNext
 * is matched to them by index.
 */
const channels = [
  channelOf('Harbour News HD', { groupName: 'News', sourceName: 'Playlist', logoUrl }),
  channelOf('Cinema', { groupName: 'Ungrouped', channelNumber: 12 }),
  channelOf('A channel whose name is longer than its row is wide', { groupName: 'World' }),
  channelOf('Rock Music', { logoUrl: Address.parse('http://127.0.0.1:47810/none.svg') }),
];

/**
 * Every sample lasts one hour. A start of -0.4 means it began 24 minutes before loading and ends
 * 36 minutes after it; fractions and negative hours are both fine.
 */
const programme = (title: string, startHours: number): EpgProgramme => ({
  channelKey: 'harbour',
  title,
  start: new Date(Date.now() + startHours * HOUR_MS),
  end: new Date(Date.now() + (startHours + 1) * HOUR_MS),
});
const current: EpgProgramme = {
  ...programme('Le journal de l’heure, with the whole harbour as its guest', -0.4),
  genre: 'Magazine',
  episode: 'S01E12',
  rating: '-10',
  description: 'With guests and music, live from the quay. '.repeat(20),
};
/**
 * Starts at 0.6 hours, exactly where the current programme ends, so the two follow each other
 * without a gap.
 */
const next = programme('Salt & Wind', 0.6);
/**
 * One entry per channel, in order: both programmes, no guide at all, only a later programme, only
 * the current one.
 */
const nowNext = [{ current, next }, undefined, { next }, { current }];
const nothing = () => undefined;

function Channels() {
  return (
    <Column>
      <Row>
        {channels.map((channel) => (
          <ChannelLogoBox key={channel.id} channel={channel} size={44} />
        ))}
      </Row>
      {channels.map((channel) => (
        <LiveChannelRow
          key={channel.id}
          channel={channel}
          displayName={channel.name}
          onPressed={nothing}
        />
      ))}
      <Row>
        {channels.map((channel, index) => (
          <LiveDiscoveryTile
            key={channel.id}
            channel={channel}
            displayName={channel.name}
            nowNext={nowNext[index]}
            isFirst={index === 0}
            isFavorite={index === 1}
            onPressed={nothing}
            onLongPress={nothing}
          />
        ))}
      </Row>
    </Column>
  );
}

function Sheets() {
  const router = useRouter();
  const [channel] = channels;
  // Satisfies the type of the destructured element; the sample list has four channels, so the
  // first one is there.
  if (!channel) return null;
  const details = { channel, actionLabel: 'Watch channel', onAction: nothing };
  return (
    <Column>
      <FilledButton
        onPressed={() => void showProgrammeDetailsSheet(router, { ...details, programme: current })}
      >
        On air
      </FilledButton>
      <FilledButton
        onPressed={() => void showProgrammeDetailsSheet(router, { ...details, programme: next })}
      >
        Later
      </FilledButton>
      <FilledButton onPressed={() => void showGuideBindingSheet(router, channel)}>
        Its guide
      </FilledButton>
    </Column>
  );
}
