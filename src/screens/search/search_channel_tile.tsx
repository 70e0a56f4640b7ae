/*
 * Draws one found channel for a TV as a tile that can be focused and pressed: its logo beside two
 * lines of text. The focus label is built from the channel's id, so it stays the same when the
 * channel moves among the results.
 */
import { cleanChannelName } from '../../live/catalog/display_names.ts';
import { ChannelLogo } from '../../live/views/channel_logo.tsx';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { TvTappable } from '../../tv_focus/tv_tappable.tsx';
import styles from './search_channel_tile.module.css';
import { searchResultItemOfChannel } from './search_result_item.ts';

interface SearchChannelTileProps {
  readonly channel: LiveChannel;
  readonly onPressed: () => void;
}

/** A channel among the results, wide and low. */
export function SearchChannelTile({ channel, onPressed }: SearchChannelTileProps) {
  // Cleaned once and used twice, so that what is read aloud is also what is written on the tile.
  const name = cleanChannelName(channel.name);
  return (
    <TvTappable
      label={`search:channel:${channel.id}`}
      borderRadius={18}
      spokenName={name}
      onTap={onPressed}
    >
      <div className={styles.tile}>
        <ChannelLogo url={channel.logoUrl} />
        <div className={styles.texts}>
          <div className={styles.name}>{name}</div>
          <div className={styles.group}>{searchResultItemOfChannel(channel).subtitle}</div>
        </div>
      </div>
    </TvTappable>
  );
}
