import { useTexts } from '../../core/texts/use_texts.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { TvTappable } from '../../tv_focus/tv_tappable.tsx';
import { cleanChannelName } from '../catalog/display_names.ts';
import { liveChannelSubtitle } from './channel_labels.ts';
import { ChannelLogo } from './channel_logo.tsx';
import styles from './live_channel_row.module.css';

interface LiveChannelRowProps {
  readonly channel: LiveChannel;
  readonly onPressed: () => void;
}

/** A live channel among other things that a search found. */
export function LiveChannelRow({ channel, onPressed }: LiveChannelRowProps) {
  const texts = useTexts();
  const name = cleanChannelName(channel.name);
  return (
    <TvTappable
      label={`live:channel:${channel.id}`}
      spokenName={name}
      borderRadius={18}
      onTap={onPressed}
    >
      <div className={styles.card}>
        <ChannelLogo url={channel.logoUrl} />
        <div className={styles.texts}>
          <div className={styles.name}>{name}</div>
          <div className={styles.subtitle}>{liveChannelSubtitle(texts, channel)}</div>
        </div>
      </div>
    </TvTappable>
  );
}
