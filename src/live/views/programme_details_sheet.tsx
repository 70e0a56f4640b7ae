/*
 * Shows a programme's title, times, tags and description in a bottom sheet, with one button for
 * the caller's action and one for choosing the guide channel. A button does not act while the
 * sheet is open: it closes the sheet with a function as its result, and showProgrammeDetailsSheet
 * runs that function afterwards. This keeps the guide sheet from opening on top of this one.
 */
import play from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import searchIcon from '@material-symbols/svg-400/rounded/search.svg';
import { clockProvider } from '../../core/environment/clock.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { FilledButton, TextButton } from '../../orvy_design/controls/button.tsx';
import { showBottomSheet } from '../../orvy_design/panels/bottom_sheet.tsx';
import { LabelledName } from '../../orvy_design/text/labelled_name.tsx';
import type { Router } from '../../platform/navigator/router.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { cleanDisplayText, shownChannelNumber } from '../catalog/channel_labels.ts';
import { cleanChannelName } from '../catalog/display_names.ts';
import type { EpgProgramme } from '../epg/epg_programme.ts';
import { ChannelLogo } from './channel_logo.tsx';
import { showGuideBindingSheet } from './guide_binding_sheet.tsx';
import styles from './programme_details_sheet.module.css';
import { ProgrammeProgressBar } from './programme_progress_bar.tsx';
import { programmeTimeRange } from './programme_times.ts';

interface ProgrammeDetails {
  readonly channel: LiveChannel;
  readonly programme: EpgProgramme;
  readonly actionLabel: string;
  /** Runs once the sheet is closed. */
  readonly onAction: () => void;
}

/** Tells all that a guide knows of a programme, and lets people correct where it comes from. */
export async function showProgrammeDetailsSheet(
  router: Router,
  details: ProgrammeDetails,
): Promise<void> {
  // The spread comes first, so that the onAction after it replaces the caller's: the sheet
  // receives a version that closes with the caller's function and does not call it.
  const next = await showBottomSheet<() => void>(router, (close) => (
    <ProgrammeDetailsSheet
      {...details}
      onAction={() => close(details.onAction)}
      onSearchGuide={() => close(() => void showGuideBindingSheet(router, details.channel))}
    />
  ));
  // Closing without a choice gives no function, and then nothing runs. The promise does not wait
  // for the guide sheet, whose own promise is dropped.
  next?.();
}

interface ProgrammeDetailsSheetProps extends ProgrammeDetails {
  readonly onSearchGuide: () => void;
}

function ProgrammeDetailsSheet(props: ProgrammeDetailsSheetProps) {
  const { channel, programme, actionLabel, onAction, onSearchGuide } = props;
  const { localeName, channels } = useTexts();
  // The clock provider holds a function, called here for the time of this render. The progress bar
  // appears from the start up to, but not including, the end: for 20:00 to 21:30 it shows at 20:00
  // and no longer at 21:30.
  const now = useProvider(clockProvider)();
  const { title, description, genre, episode, rating, start, end } = programme;
  const number = shownChannelNumber(channel);
  // Keeps the order genre, episode, rating and drops those the guide lacks. With only a genre and
  // a rating there are two tags, and with none the whole row is left out.
  const tags = [genre, episode, rating].filter((tag) => tag !== undefined);
  return (
    <div className={styles.sheet}>
      <div className={styles.channel}>
        <ChannelLogo url={channel.logoUrl} />
        <LabelledName
          className={styles.name}
          label={number === undefined ? '' : `${number} · `}
          name={cleanChannelName(channel.name)}
        />
      </div>
      <h2 className={styles.title}>{cleanDisplayText(title)}</h2>
      <p className={styles.time}>{programmeTimeRange(programme, localeName)}</p>
      {start <= now && end > now && <ProgrammeProgressBar programme={programme} />}
      {tags.length > 0 && (
        <div className={styles.tags}>
          {tags.map((tag, index) => (
            <span key={index} className={styles.tag}>
              {tag}
            </span>
          ))}
        </div>
      )}
      {description && <p className={styles.description}>{cleanDisplayText(description)}</p>}
      <div className={styles.actions}>
        <FilledButton icon={play} onPressed={onAction}>
          {actionLabel}
        </FilledButton>
        <TextButton icon={searchIcon} onPressed={onSearchGuide}>
          {channels.searchGuideChannel}
        </TextButton>
      </div>
    </div>
  );
}
