/*
 * Draws one channel row of the picker and wraps the same content in one of two shells. The content
 * shows the logo, the name and, where programme data exists, the current programme with its
 * progress. The television layout puts it in a focusable that a remote selects, the other layout
 * in a tap area with a star beside it. The component keeps no state of its own, so a pick or a
 * long press only calls back to the parent.
 */
import playing from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { LabelledName } from '../../../orvy_design/text/labelled_name.tsx';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import type { ElementFocusNode } from '../../../tv_focus/elements/element_focus_node.ts';
import { TapArea } from '../../../tv_focus/tap_area.tsx';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { cleanDisplayText } from '../../catalog/channel_labels.ts';
import type { EpgNowNext } from '../../epg/epg_now_next.ts';
import { ChannelLogoBox } from '../../views/channel_logo_box.tsx';
import { FavoriteStar } from '../../views/favorite_star.tsx';
import { ProgrammeProgressBar } from '../../views/programme_progress_bar.tsx';
import styles from './live_picker_channel_tile.module.css';

interface LivePickerChannelTileProps {
  readonly channel: LiveChannel;
  readonly displayName: string;
  readonly nowNext: EpgNowNext | undefined;
  readonly isCurrent: boolean;
  readonly isFavorite: boolean;
  /** For a remote. */
  readonly focusNode: ElementFocusNode | undefined;
  readonly onPressed: () => void;
  /** Not for a remote. */
  readonly onLongPress: () => void;
}

export function LivePickerChannelTile(props: LivePickerChannelTileProps) {
  const {
    channel,
    displayName,
    nowNext,
    isCurrent,
    isFavorite,
    focusNode,
    onPressed,
    onLongPress,
  } = props;
  const { channels } = useTexts();
  const isTv = useIsTvLayout();
  // Built from the channel's id, so that rows with equal names still get different labels. Both
  // shells use it.
  const focusId = `player:live-channel-picker:channel:${channel.id}`;
  // A channel without programme data arrives as undefined; the empty object then leaves both names
  // undefined, and the row shows no programme lines.
  const { current, next } = nowNext ?? {};
  // Built once for both shells. The next programme is left out on a television, where the list
  // gives a row less height: 76 instead of 92.
  const content = (
    <div className={styles.content}>
      <ChannelLogoBox channel={channel} size={38} />
      <div className={styles.texts}>
        <div className={styles.name}>{displayName}</div>
        {current && (
          <>
            <div className={styles.programme}>{cleanDisplayText(current.title)}</div>
            <ProgrammeProgressBar programme={current} />
          </>
        )}
        {next && !isTv && (
          <LabelledName
            className={styles.next}
            label={channels.next}
            name={cleanDisplayText(next.title)}
          />
        )}
      </div>
      {isCurrent && <Icon image={playing} size={20} className={styles.playing} />}
    </div>
  );
  // This shell passes on neither the long press nor a star, so a remote can only pick the channel
  // here.
  if (isTv) {
    return (
      <div className={styles.tile} data-current={isCurrent}>
        <TvFocusable
          region="tv-overlay"
          label={focusId}
          focusNode={focusNode}
          borderRadius={14}
          onSelect={onPressed}
        >
          {content}
        </TvFocusable>
      </div>
    );
  }
  // The star is a sibling of the tap area and not its child, so it lies outside the element that
  // takes the pick and the long press.
  return (
    <div className={styles.tile} data-current={isCurrent}>
      <TapArea label={focusId} borderRadius={14} onTap={onPressed} onLongPress={onLongPress}>
        {content}
      </TapArea>
      <FavoriteStar channel={channel} isFavorite={isFavorite} size={20} />
    </div>
  );
}
