import play from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { cleanChannelName } from '../../../live/catalog/display_names.ts';
import { liveStartChannelProvider } from '../../../live/providers/live_start_channel.ts';
import { liveChannelSubtitle } from '../../../live/views/channel_labels.ts';
import { ChannelLogo } from '../../../live/views/channel_logo.tsx';
import { LiveTuningPlaceholder } from '../../../live/views/live_tuning_placeholder.tsx';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import { StateActions } from '../../../orvy_design/state_panel/state_actions.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { NoChannelPanel } from '../panels/no_channel_panel.tsx';
import styles from './tv_live_channel_view.module.css';
import type { TvLiveEntryView } from './use_tv_live_entry.ts';

/** Until a channel plays by itself; and when none does, the one that would. */
export function TvLiveChannelView({ entry }: { entry: TvLiveEntryView }) {
  const { isLoading, hasValue, value: channel } = useProvider(liveStartChannelProvider);
  if (!entry.isSettled) return <LiveTuningPlaceholder />;
  if (channel) {
    return <ResumePanel channel={channel} onResume={() => entry.openPickedChannel(channel)} />;
  }
  if (!isLoading || hasValue) return <NoChannelPanel />;
  return (
    <div className={styles.centre}>
      <BrandLoader size="xl" />
    </div>
  );
}

interface ResumePanelProps {
  readonly channel: LiveChannel;
  readonly onResume: () => void;
}

function ResumePanel({ channel, onResume }: ResumePanelProps) {
  const texts = useTexts();
  return (
    <section className={styles.centre}>
      <ChannelLogo url={channel.logoUrl} />
      <h2 className={styles.name}>{cleanChannelName(channel.name)}</h2>
      <p className={styles.subtitle}>{liveChannelSubtitle(texts, channel)}</p>
      <div className={styles.action}>
        <StateActions
          density="page"
          secondary={[]}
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
