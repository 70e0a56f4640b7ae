/*
 * Shows a channel's logo in a box of a given size, backed by a tile with the channel's initials.
 * One initials element serves three cases: no logo address, a picture still loading, and a picture
 * that failed.
 */
import type { CSSProperties } from 'react';
import { NetworkArtwork } from '../../orvy_design/artwork/network_artwork.tsx';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { cleanChannelName } from '../catalog/display_names.ts';
import { channelInitials, channelInitialsColor } from './channel_initials.ts';
import styles from './channel_logo_box.module.css';

interface ChannelLogoBoxProps {
  readonly channel: Pick<LiveChannel, 'name' | 'logoUrl'>;
  /** Width and height, in logical pixels. */
  readonly size: number;
}

/** A channel's logo in a list; its initials where there is none, and until it is there. */
export function ChannelLogoBox({ channel, size }: ChannelLogoBoxProps) {
  // The name is cleaned once here, so the letters and the background colour are worked out from
  // the same text.
  const initials = <ChannelInitialsTile name={cleanChannelName(channel.name)} />;
  // The size reaches the stylesheet as the custom property --size, so 44 becomes "44px"; the cast
  // is there because CSSProperties does not know that key.
  return (
    <div className={styles.box} style={{ '--size': `${size}px` } as CSSProperties} aria-hidden>
      {channel.logoUrl ? (
        <NetworkArtwork
          url={channel.logoUrl.toString()}
          fit="contain"
          fadeInMs={120}
          className={styles.logo}
          placeholder={initials}
          errorView={initials}
        />
      ) : (
        initials
      )}
    </div>
  );
}

function ChannelInitialsTile({ name }: { name: string }) {
  return (
    <span className={styles.initials} style={{ background: channelInitialsColor(name) }}>
      {channelInitials(name)}
    </span>
  );
}
