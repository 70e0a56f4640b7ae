/*
 * Shows a TV's live page while no player covers it. The entry decides when the page may speak for
 * itself; until then a tuning placeholder stands there. Afterwards the start channel decides
 * between a panel that resumes it, a panel without a channel, and a loader while the answer is
 * outstanding. Resuming and browsing both end in the entry's `openPickedChannel`.
 */
import browseIcon from '@material-symbols/svg-400/rounded/list.svg';
import play from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { liveChannelSubtitle } from '../../../live/catalog/channel_labels.ts';
import { cleanChannelName } from '../../../live/catalog/display_names.ts';
import { liveStartChannelProvider } from '../../../live/channels/live_start_channel.ts';
import { ChannelLogo } from '../../../live/views/channel_logo.tsx';
import { LiveTuningPlaceholder } from '../../../live/views/live_tuning_placeholder.tsx';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import {
  type OrvyStateAction,
  StateActions,
} from '../../../orvy_design/state_panel/state_actions.tsx';
import { usePage } from '../../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { NoChannelPanel } from '../panels/no_channel_panel.tsx';
import { openLiveTheaterPicker } from '../theater/open_live_theater_picker.ts';
import styles from './tv_live_channel_view.module.css';
import type { TvLiveEntryView } from './use_tv_live_entry.ts';

/** Until a channel plays by itself; and when none does, the one that would. */
export function TvLiveChannelView({ entry }: { entry: TvLiveEntryView }) {
  const { isLoading, hasValue, value: channel } = useProvider(liveStartChannelProvider);
  // Called before the early returns, because hooks have to run in the same order on each render.
  const browse = useBrowseAction(entry);
  // Comes before the look at the channel: one that is already known is about to start by itself,
  // and offering to resume it would only flash up.
  if (!entry.isSettled) return <LiveTuningPlaceholder />;
  if (channel) {
    // Only the channel is passed, without a list of ids; a selection from the picker may bring
    // one.
    const resume = (): void => entry.openPickedChannel({ channel });
    return <ResumePanel channel={channel} browse={browse} onResume={resume} />;
  }
  // Also reached when the look has failed, as it is then no longer loading. While it is repeated,
  // an earlier answer of no channel keeps this panel in place, so the loader is left for the very
  // first look.
  if (!isLoading || hasValue) return <NoChannelPanel action={browse} />;
  return (
    <div className={styles.centre}>
      <BrandLoader size="xl" />
    </div>
  );
}

/** Leads to all channels: the account may be busy with the source of the last one only. */
function useBrowseAction(entry: TvLiveEntryView): OrvyStateAction {
  const { live: texts } = useTexts();
  const providers = useProviders();
  const page = usePage();
  const browse = async (): Promise<void> => {
    // Without a page there is nothing to show the picker on, and closing it without a choice gives
    // undefined; in both cases nothing is opened.
    const selection = page && (await openLiveTheaterPicker(providers, page));
    if (selection) entry.openPickedChannel(selection);
  };
  return {
    label: texts.browse,
    icon: browseIcon,
    focusId: 'live:tv-browse',
    // The handler returns nothing, so the promise is dropped on purpose.
    onPressed: () => void browse(),
  };
}

interface ResumePanelProps {
  readonly channel: LiveChannel;
  readonly browse: OrvyStateAction;
  readonly onResume: () => void;
}

/**
 * Resuming is the primary action and browsing the secondary one, so both stay within reach of the
 * remote. The name is cleaned for display only; what is resumed is the channel as it was found.
 */
function ResumePanel({ channel, browse, onResume }: ResumePanelProps) {
  const texts = useTexts();
  return (
    <section className={styles.centre}>
      <ChannelLogo url={channel.logoUrl} />
      <h2 className={styles.name}>{cleanChannelName(channel.name)}</h2>
      <p className={styles.subtitle}>{liveChannelSubtitle(texts, channel)}</p>
      <div className={styles.action}>
        <StateActions
          density="page"
          secondary={[browse]}
          primary={{
            label: texts.live.resume,
            icon: play,
            focusId: 'live:tv-resume',
            onPressed: onResume,
          }}
        />
      </div>
      <p className={styles.hint}>{texts.live.zappingHint}</p>
    </section>
  );
}
