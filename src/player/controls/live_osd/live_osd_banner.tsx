/*
 * Draws the banner from the channel's info and a given time: a row for the channel, the programme
 * that runs, the one that comes next, and a progress bar. Parts whose data is missing drop out one
 * by one, so a channel without programme data still gets its name and live mark. It holds no state
 * of its own; for the bar to move on, it has to be rendered with a later `now`.
 */
import liveTvIcon from '@material-symbols/svg-400/rounded/live_tv-fill.svg';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import type { OrvyLocale } from '../../../core/texts/orvy_locale.ts';
import { programmeProgress } from '../../../live/epg/programme_progress.ts';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { SlimProgressBar } from '../../../orvy_design/progress/slim_progress_bar.tsx';
import { LabelledName } from '../../../orvy_design/text/labelled_name.tsx';
import type { LiveChannelOsdInfo } from '../../scaffold/live/live_channel_osd_info.ts';
import styles from './live_osd.module.css';
import { numberLabel, timeLabel } from './live_osd_texts.ts';

interface LiveOsdBannerProps {
  readonly info: LiveChannelOsdInfo;
  /**
   * The moment the progress is worked out for. The clock times in the label don't depend on it.
   */
  readonly now: Date;
  /**
   * Chooses the banner's own words, such as the live mark. Names and titles are shown as they
   * come.
   */
  readonly interfaceLanguage: OrvyLocale;
  /** Without what comes next. */
  readonly isCompact?: boolean;
}

/** Says which channel plays, and what runs on it. */
export function LiveOsdBanner(props: LiveOsdBannerProps) {
  const { info, now, interfaceLanguage, isCompact = false } = props;
  const texts = lookupOrvyL10n(interfaceLanguage).playerControls;
  // Is empty when there is no number to show. The group then gets an empty label too, and no dot
  // stands before it.
  const number = numberLabel(info);
  // Trimmed, so that a title of nothing but spaces counts as none and the group is left out.
  const group = info.groupTitle.trim();
  // Only undefined leaves the bar out. A progress of 0 still draws it, for a programme that has
  // just begun.
  const progress = programmeProgress(info.nowStart, info.nowEnd, now);
  // Serves as the error view of the channel's artwork, so it needs a `logoUrl`: without one the
  // place for the logo is left out altogether.
  const logo = <Icon image={liveTvIcon} size={isCompact ? 20 : 24} className={styles.noLogo} />;
  return (
    <div className={styles.banner} data-compact={isCompact}>
      <div className={styles.row}>
        {info.logoUrl && (
          <div className={styles.logo}>
            <NetworkArtwork url={info.logoUrl} fit="contain" errorView={logo} />
          </div>
        )}
        <div className={styles.lines}>
          <div className={styles.channel}>
            <span className={styles.name}>{info.channelName}</span>
            <span className={styles.live}>{texts.live}</span>
            <span className={styles.number}>{number}</span>
            {group && (
              <div className={styles.group}>
                <LabelledName label={number && ' · '} name={group} />
              </div>
            )}
          </div>
          {info.nowTitle && (
            <LabelledName
              className={styles.programme}
              label={timeLabel(info)}
              name={info.nowTitle}
            />
          )}
          {!isCompact && info.nextTitle && (
            <LabelledName className={styles.next} label={texts.next} name={info.nextTitle} />
          )}
        </div>
      </div>
      {progress !== undefined && <SlimProgressBar value={progress} />}
    </div>
  );
}
