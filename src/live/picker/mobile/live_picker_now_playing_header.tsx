/*
 * Shows a card with the channel that plays and, if its title is known, the programme with its time
 * and a progress bar. The channel comes from the provider of the current one, while the programme
 * is passed in by whoever shows the picker.
 */
import { clockProvider } from '../../../core/environment/clock.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { LabelledName } from '../../../orvy_design/text/labelled_name.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import { cleanDisplayText } from '../../catalog/channel_labels.ts';
import { cleanChannelName } from '../../catalog/display_names.ts';
import { currentLiveChannelProvider } from '../../channels/current_live_channel.ts';
import { programmeProgress } from '../../epg/programme_progress.ts';
import { ChannelLogoBox } from '../../views/channel_logo_box.tsx';
import { programmeTimeLabel } from '../../views/programme_times.ts';
import styles from './live_picker_now_playing_header.module.css';

/** What the player knows of its channel's programme. */
export interface LivePickerNowPlaying {
  /**
   * Decides about the rest: without a title neither the times nor the progress are shown.
   */
  readonly nowTitle?: string;
  readonly nowStart?: Date;
  readonly nowEnd?: Date;
}

interface LivePickerNowPlayingHeaderProps extends LivePickerNowPlaying {
  /**
   * Undefined when the picker's list doesn't hold the channel; its own name is then cleaned and
   * shown instead.
   */
  readonly displayName: string | undefined;
}

export function LivePickerNowPlayingHeader(props: LivePickerNowPlayingHeaderProps) {
  const { displayName, nowTitle, nowStart, nowEnd } = props;
  const { localeName } = useTexts();
  const channel = useProvider(currentLiveChannelProvider)?.channel;
  // The provider gives a function, so the time is read anew on each render.
  const now = useProvider(clockProvider)();
  // Has to stay below the hooks, which React needs in the same order on each render.
  if (!channel) return null;
  // A share of 0.25 fills 25% of the bar. A share of 0 still draws an empty bar; only undefined
  // leaves it out.
  const share = nowTitle ? programmeProgress(nowStart, nowEnd, now) : undefined;
  return (
    <div
      key={channel.id}
      className={styles.card}
      data-testid={`live:mobile-now-playing:${channel.id}`}
    >
      <ChannelLogoBox channel={channel} size={42} />
      <div className={styles.texts}>
        <div className={styles.name}>{displayName ?? cleanChannelName(channel.name)}</div>
        {nowTitle && (
          <LabelledName
            className={styles.programme}
            label={programmeTimeLabel(nowStart, nowEnd, localeName)}
            name={cleanDisplayText(nowTitle)}
          />
        )}
        {share !== undefined && (
          <div className={styles.bar}>
            <div className={styles.done} style={{ width: `${100 * share}%` }} />
          </div>
        )}
      </div>
    </div>
  );
}
