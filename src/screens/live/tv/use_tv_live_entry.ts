import { useEffect, useState } from 'react';
import { liveStartChannelProvider } from '../../../live/channels/live_start_channel.ts';
import type { LiveChannelSelection } from '../../../live/picker/live_channel_selection.ts';
import { useAfterNextFrame } from '../../../platform/frames/use_after_next_frame.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { TvLiveEntry } from './tv_live_entry.ts';

export interface TvLiveEntryView {
  /** Until then a channel is about to start by itself. */
  readonly isSettled: boolean;
  readonly openPickedChannel: (selection: LiveChannelSelection) => void;
}

/** Runs once for each time that the page is entered; elsewhere than on a TV it does nothing. */
export function useTvLiveEntry(): TvLiveEntryView {
  const providers = useProviders();
  const router = useRouter();
  const later = useAfterNextFrame();
  const [isSettled, setIsSettled] = useState(false);
  const [entry] = useState(() => new TvLiveEntry(providers, router, () => setIsSettled(true)));
  // The channel is looked for while the page comes in, and kept while it is there.
  useEffect(() => providers.listen(liveStartChannelProvider, () => undefined), [providers]);
  useEffect(() => {
    later(() => void entry.autoResumeLastChannel());
    return () => entry.end();
  }, [later, entry]);
  return {
    isSettled,
    openPickedChannel: ({ channel, channelIds }) =>
      void entry.openPickedChannel(channel, channelIds),
  };
}
