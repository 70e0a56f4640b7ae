/*
 * Draws the dialog that stands in for a playback that couldn't start. A conflict with another
 * device gets an icon and texts that name the device and the profile, whereas any other error gets
 * a general title and the message that `describeErrorMessage` finds for it. The two text functions
 * are exported and need no component, just the texts and the exception.
 */
import infoIcon from '@material-symbols/svg-400/rounded/info.svg';
import { describeErrorMessage } from '../../core/errors/describe_error.ts';
import { PlaybackConflictException } from '../../core/errors/value_validation_errors.ts';
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { FilledButton } from '../../orvy_design/controls/button.tsx';
import { DialogButtons } from '../../orvy_design/dialogs/alert_dialog.tsx';
import { PanelDialog } from '../../orvy_design/dialogs/panel_dialog.tsx';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import styles from './playback_failure_panel.module.css';

interface PlaybackFailurePanelProps {
  /**
   * May be anything that was thrown, so its kind is checked before its fields are read.
   */
  readonly error: unknown;
  readonly onClose: () => void;
}

/** Says why a playback can't start: often because another device plays. */
export function PlaybackFailurePanel({ error, onClose }: PlaybackFailurePanelProps) {
  const texts = useTexts();
  const isConflict = error instanceof PlaybackConflictException;
  // Used twice below, as the name of the dialog and as its visible heading.
  const title = isConflict ? conflictTitle(texts, error) : texts.player.unavailable;
  return (
    <PanelDialog title={title}>
      <h2 className={styles.title}>
        {isConflict && <Icon image={infoIcon} size={22} className={styles.icon} />}
        {title}
      </h2>
      <p role="alert" className={styles.message}>
        {isConflict ? conflictMessage(texts, error) : describeErrorMessage(texts, error)}
      </p>
      <DialogButtons>
        <FilledButton autoFocus onPressed={onClose}>
          {texts.common.close}
        </FilledButton>
      </DialogButtons>
    </PanelDialog>
  );
}

/** Where the playback is that keeps this device from playing. */
export function conflictTitle({ player }: OrvyL10n, { device }: PlaybackConflictException): string {
  // A missing name and one of nothing but spaces both end in the general title, while " Salon " is
  // shown as "Salon".
  const name = device?.trim();
  return name ? player.playingOn(name) : player.playingElsewhere;
}

export function conflictMessage(
  { player, errors }: OrvyL10n,
  { profile }: PlaybackConflictException,
): string {
  const name = profile?.trim();
  // Falls back in the same way, but on a text from the shared error messages.
  return name ? player.watchingElsewhere(name) : errors.playbackConflict;
}
