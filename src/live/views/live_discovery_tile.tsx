/*
 * Renders a channel found by a search as a tile with its logo, a favourite badge and its current
 * and next programmes. The content is built once and then wrapped for the layout in use: a
 * focusable element on a TV, a tap area elsewhere. Only the wrapper differs, so a change to the
 * content shows in both.
 */
import star from '@material-symbols/svg-400/rounded/star-fill.svg';
import { useTexts } from '../../core/texts/use_texts.ts';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import { LabelledName } from '../../orvy_design/text/labelled_name.tsx';
import { radii } from '../../orvy_design/theme/app_theme.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { TapArea } from '../../tv_focus/tap_area.tsx';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { cleanDisplayText } from '../catalog/channel_labels.ts';
import type { EpgNowNext } from '../epg/epg_now_next.ts';
import { DiscoveryTileLogo } from './channel_logo.tsx';
import { ChannelName } from './channel_name.tsx';
import styles from './live_discovery_tile.module.css';
import { ProgrammeProgressBar } from './programme_progress_bar.tsx';

interface LiveDiscoveryTileProps {
  readonly channel: LiveChannel;
  readonly displayName: string;
  /**
   * Undefined when nothing is known of the channel's programmes; the tile then shows its name over
   * an empty bar.
   */
  readonly nowNext: EpgNowNext | undefined;
  /** Where a remote enters the tiles. */
  readonly isFirst: boolean;
  readonly isFavorite: boolean;
  readonly onPressed: () => void;
  /** Not for a remote. */
  readonly onLongPress: () => void;
}

/** A live channel with what it shows, among others that a search found. */
export function LiveDiscoveryTile(props: LiveDiscoveryTileProps) {
  const { channel, displayName, nowNext, isFirst, isFavorite, onPressed, onLongPress } = props;
  const label = `live:discovery:${channel.id}`;
  const content = (
    <div className={styles.card}>
      <div className={styles.art}>
        <DiscoveryTileLogo url={channel.logoUrl} />
        {isFavorite && (
          <span className={styles.badge}>
            <Icon image={star} size={12} />
          </span>
        )}
      </div>
      <div className={styles.texts}>
        <ChannelName className={styles.name} name={displayName} />
        <Programmes nowNext={nowNext} />
      </div>
    </div>
  );
  // The hook may stand in this condition because nothing returns before it, so it runs on every
  // render. In the TV branch the first tile is the entry point with priority 70, and the others
  // pass no priority. onLongPress goes only to the tap area below, so nothing that only a long
  // press offers can be reached from a TV tile.
  if (useIsTvLayout()) {
    return (
      <TvFocusable
        region="tv-page"
        label={label}
        isEntryPoint={isFirst}
        priority={isFirst ? 70 : undefined}
        borderRadius={radii.card}
        onSelect={onPressed}
      >
        {content}
      </TvFocusable>
    );
  }
  return (
    <div className={styles.growing}>
      <TapArea label={label} borderRadius={radii.card} onTap={onPressed} onLongPress={onLongPress}>
        {content}
      </TapArea>
    </div>
  );
}

/**
 * The default of an empty object lets a missing guide be read like one with neither programme. The
 * two parts are independent: without a current programme an empty bar takes the place of title and
 * progress, and the next programme is still listed if there is one.
 */
function Programmes({ nowNext: { current, next } = {} }: { nowNext: EpgNowNext | undefined }) {
  const { channels } = useTexts();
  return (
    <>
      {current ? (
        <>
          <div className={styles.current}>{cleanDisplayText(current.title)}</div>
          <ProgrammeProgressBar programme={current} />
        </>
      ) : (
        <div className={styles.emptyBar} />
      )}
      {next && (
        <LabelledName
          className={styles.next}
          label={channels.next}
          name={cleanDisplayText(next.title)}
        />
      )}
    </>
  );
}
