/*
 * Draws one channel of the phone's list: logo, number, name, its programmes and a star. A tap
 * picks the channel and a long press opens its details, from where it can be watched through the
 * same handler. The row's height isn't measured but told to the list by pickerRowHeight, so what
 * is drawn here and the heights there have to change together.
 */
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useAppSnackBar } from '../../../orvy_design/notices/use_app_snack_bar.ts';
import { LabelledName } from '../../../orvy_design/text/labelled_name.tsx';
import { playHaptic } from '../../../platform/haptics/play_haptic.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { TapArea } from '../../../tv_focus/tap_area.tsx';
import { cleanDisplayText, shownChannelNumber } from '../../catalog/channel_labels.ts';
import { toggleLiveChannelFavorite } from '../../channels/toggle_live_channel_favorite.ts';
import type { EpgNowNext } from '../../epg/epg_now_next.ts';
import { ChannelLogoBox } from '../../views/channel_logo_box.tsx';
import { FavoriteStar } from '../../views/favorite_star.tsx';
import { ProgrammeProgressBar } from '../../views/programme_progress_bar.tsx';
import { programmeTimeLabel } from '../../views/programme_times.ts';
import { showChannelDetails } from '../../views/show_channel_details.ts';
import styles from './live_picker_channel_row.module.css';

/** In logical pixels, like the styles. */
const HEIGHTS = { compact: 64, bare: 68, full: 92 };

/**
 * A compact row is 64 whatever it shows. Otherwise a programme that is on now makes it 92, and
 * without one it is 68, even if the next programme is known.
 */
export function pickerRowHeight(nowNext: EpgNowNext | undefined, isCompact: boolean): number {
  if (isCompact) return HEIGHTS.compact;
  return nowNext?.current ? HEIGHTS.full : HEIGHTS.bare;
}

interface LivePickerChannelRowProps {
  readonly channel: LiveChannel;
  readonly displayName: string;
  /**
   * Undefined when nothing is known of the channel's programmes; the row then shows its name
   * alone.
   */
  readonly nowNext: EpgNowNext | undefined;
  readonly isCurrent: boolean;
  readonly isFavorite: boolean;
  readonly isCompact: boolean;
  readonly onPressed: () => void;
}

export function LivePickerChannelRow(props: LivePickerChannelRowProps) {
  const { channel, displayName, nowNext, isCurrent, isFavorite, isCompact, onPressed } = props;
  const texts = useTexts();
  const router = useRouter();
  const sayRemoved = useSayRemoved(channel, displayName);
  // Shared by the tap and by the details' watch action, so both give the same haptic and report
  // the same pick.
  const press = (): void => {
    playHaptic('selectionClick');
    onPressed();
  };
  return (
    <div
      className={styles.row}
      data-current={isCurrent}
      data-testid={`live:mobile-row:${channel.id}`}
    >
      {isCurrent && (
        <span
          className={styles.indicator}
          data-testid={`live:mobile-current-indicator:${channel.id}`}
        />
      )}
      <TapArea
        borderRadius={0}
        onTap={press}
        onLongPress={() => showChannelDetails(router, texts, { channel, nowNext, onWatch: press })}
      >
        <div className={styles.content}>
          <ChannelLogoBox channel={channel} size={isCompact ? 34 : 44} />
          <div className={styles.texts}>
            <div className={styles.name}>
              <Number channel={channel} />
              <span className={styles.ownName}>{displayName}</span>
            </div>
            <Programmes nowNext={nowNext} isCompact={isCompact} />
          </div>
        </div>
      </TapArea>
      <FavoriteStar channel={channel} isFavorite={isFavorite} size={18} onRemoved={sayRemoved} />
    </div>
  );
}

/**
 * Within this module the name hides JavaScript's global Number, so that can't be used here for
 * conversions.
 */
function Number({ channel }: { channel: LiveChannel }) {
  const number = shownChannelNumber(channel);
  // Compared with undefined and not tested for truth: a bare 0 would otherwise be rendered as text
  // by React or lost as a number.
  return number !== undefined && <span className={styles.number}>{number}</span>;
}

interface ProgrammesProps {
  readonly nowNext: EpgNowNext | undefined;
  readonly isCompact: boolean;
}

/**
 * The default lets an undefined nowNext be taken apart, and neither line is drawn then. A compact
 * row keeps only the current programme's time and title, without the progress bar and the next
 * programme, to stay within its lower height.
 */
function Programmes({ nowNext: { current, next } = {}, isCompact }: ProgrammesProps) {
  const { channels, localeName } = useTexts();
  return (
    <>
      {current && (
        <LabelledName
          className={styles.current}
          label={programmeTimeLabel(current.start, current.end, localeName)}
          name={cleanDisplayText(current.title)}
        />
      )}
      {current && !isCompact && <ProgrammeProgressBar programme={current} />}
      {next && !isCompact && (
        <LabelledName
          className={styles.next}
          label={channels.next}
          name={cleanDisplayText(next.title)}
        />
      )}
    </>
  );
}

/** A star is pressed by mistake easily, and its channel may be gone from the list. */
function useSayRemoved(channel: LiveChannel, displayName: string): () => void {
  const { channels } = useTexts();
  const providers = useProviders();
  const showAppSnackBar = useAppSnackBar();
  // Runs only when the star is taken away. The snack bar's action needs just the providers and the
  // channel, not anything the row displays.
  return () =>
    showAppSnackBar(channels.removed(displayName), {
      actionLabel: channels.undo,
      // Toggling works as undo because the channel has just lost its star, so a second toggle
      // gives it back. The promise isn't awaited, as the action returns nothing.
      onAction: () => void toggleLiveChannelFavorite(providers, channel),
    });
}
