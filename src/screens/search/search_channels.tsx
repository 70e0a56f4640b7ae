/*
 * Shows the first channels of a search as rows and offers a button to the live page when there are
 * more. SearchChannels cuts the list to what the surface has room for and hands the rest of the
 * drawing to ChannelRows, which names the channels and opens the pressed one. The button passes
 * the query on through a provider that belongs to the live feature, because the location it goes
 * to does not carry it.
 */
import type { CSSProperties } from 'react';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { disambiguateChannelNames } from '../../live/catalog/display_names.ts';
import { liveSearchQueryProvider } from '../../live/channels/live_search_query.ts';
import { livePickerSelectionProvider } from '../../live/picker/mobile/live_picker_selection.ts';
import { LiveChannelRow } from '../../live/views/live_channel_row.tsx';
import { TextButton } from '../../orvy_design/controls/button.tsx';
import { goOrPushLocation } from '../../platform/navigator/go_or_push_location.ts';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { useLaunchPage } from '../../player/launch/use_launch_page.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { openLiveChannel } from '../live/start/open_live_channel.ts';
import styles from './search_page.module.css';

/**
 * The same number cuts the list, decides on the button and reaches the stylesheet as --most. With
 * five channels a desktop shows four rows and the button; with exactly four there is no button.
 */
export const MAX_CHANNELS: Readonly<Record<AppSurface, number>> = { mobile: 2, desktop: 4, tv: 6 };

interface SearchChannelsProps {
  readonly channels: readonly LiveChannel[];
  readonly query: string;
  readonly surface: AppSurface;
}

/** The first channels that a search found, and the way to all of them. */
export function SearchChannels({ channels, query, surface }: SearchChannelsProps) {
  const { search } = useTexts();
  const providers = useProviders();
  const router = useRouter();
  const limit = MAX_CHANNELS[surface];
  // Sets the query before leaving, in the one place that the surface's live page reads it from.
  const showAll = () => {
    // A phone's live page has the search in its list of channels, the desktop's in the header.
    if (surface === 'mobile') providers.read(livePickerSelectionProvider.notifier).search(query);
    else providers.read(liveSearchQueryProvider.notifier).set(query);
    // The location holds no query, so going there without the step above would show the live page
    // without this search.
    goOrPushLocation(router, '/live');
  };
  return (
    <section className={styles.section}>
      <div className={styles.channelsHeader}>
        <h2 className={styles.channelsTitle}>{search.channels}</h2>
        {channels.length > limit && <TextButton onPressed={showAll}>{search.showAll}</TextButton>}
      </div>
      <div className={styles.channels} style={{ '--most': limit } as CSSProperties}>
        <ChannelRows channels={channels.slice(0, limit)} />
      </div>
    </section>
  );
}

/** Often versions of one channel, which their names tell apart. */
export function ChannelRows({ channels }: { channels: readonly LiveChannel[] }) {
  const open = useOpenChannel();
  // Names are compared within the given channels alone, so a version that was cut off by the limit
  // does not influence the names shown. The result runs parallel to the channels and is read by
  // index.
  const names = disambiguateChannelNames(channels.map(({ name }) => name));
  return channels.map((channel, index) => (
    <LiveChannelRow
      key={channel.id}
      channel={channel}
      displayName={names[index] ?? channel.name}
      onPressed={() => open(channel)}
    />
  ));
}

/**
 * Provides the press handler for the rows; the launch page is taken here because hooks can't run
 * inside the handler.
 */
function useOpenChannel(): (channel: LiveChannel) => void {
  const providers = useProviders();
  const page = useLaunchPage();
  // Nobody waits for the opening, so a failure is reported under this name instead of being lost
  // as an unhandled rejection.
  return (channel) =>
    reportFailureUnawaited(openLiveChannel(providers, page, { channel }), 'open_live_channel');
}
