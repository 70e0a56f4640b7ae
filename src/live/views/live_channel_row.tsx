/*
 * Renders a search result as a focusable card with logo, name and subtitle. The display name is
 * used for both the visible text and the spoken one, while the subtitle and logo come from the
 * channel itself.
 */
import { useTexts } from '../../core/texts/use_texts.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { TvTappable } from '../../tv_focus/tv_tappable.tsx';
import { liveChannelSubtitle } from '../catalog/channel_labels.ts';
import { ChannelLogo } from './channel_logo.tsx';
import { ChannelName } from './channel_name.tsx';
import styles from './live_channel_row.module.css';

interface LiveChannelRowProps {
  readonly channel: LiveChannel;
  readonly displayName: string;
  readonly onPressed: () => void;
}

/** A live channel among other things that a search found. */
export function LiveChannelRow({ channel, displayName, onPressed }: LiveChannelRowProps) {
  const texts = useTexts();
  // The focus label is built from the channel's id and not its name, so two channels with the same
  // name still get different labels as long as their ids differ.
  return (
    <TvTappable
      label={`live:channel:${channel.id}`}
      spokenName={displayName}
      borderRadius={18}
      onTap={onPressed}
    >
      <div className={styles.card}>
        <ChannelLogo url={channel.logoUrl} />
        <div className={styles.texts}>
          <ChannelName className={styles.name} name={displayName} />
          <div className={styles.subtitle}>{liveChannelSubtitle(texts, channel)}</div>
        </div>
      </div>
    </TvTappable>
  );
}
