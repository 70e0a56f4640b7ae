/*
 * Offers an import and an export as two rows of the same kind, with the time of the last sync
 * below. Each row keeps its own busy state, so both can run side by side but neither twice at
 * once. A finished transfer invalidates the connection, which lets the card get a fresh sync time,
 * and then tells the count. A failure goes through attempt to the message that the page shares.
 */
import download from '@material-symbols/svg-400/rounded/download.svg';
import upload from '@material-symbols/svg-400/rounded/upload.svg';
import { useState } from 'react';
import { type SimklApi, simklApiProvider } from '../../../account/simkl/simkl_api.ts';
import { simklConnectionProvider } from '../../../account/simkl/simkl_connection_notifier.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { useAppSnackBar } from '../../../orvy_design/notices/use_app_snack_bar.ts';
import { useIsShown } from '../../../orvy_design/pages/use_is_shown.ts';
import { ProgressCircle } from '../../../orvy_design/progress/progress_circle.tsx';
import { LabelNote } from '../../../orvy_design/rows/label_note.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { SettingsRow, type SettingsRowProps } from '../../../orvy_design/rows/settings_row.tsx';
import { useProviders } from '../../../platform/providers/react.tsx';
import type { Attempt } from './use_attempt.ts';

const ICON_SIZE = 20;

interface SimklSyncCardProps {
  /**
   * Undefined leaves out the note and also the divider that would set it off from the export row.
   */
  readonly lastSyncAt: Date | undefined;
  readonly attempt: Attempt;
}

/** Brings what was watched from one side to the other, at once. */
export function SimklSyncCard({ lastSyncAt, attempt }: SimklSyncCardProps) {
  const { simkl: texts } = useTexts();
  return (
    <SectionCard title={texts.synchronization}>
      <TransferRow
        label="simkl:import"
        icon={download}
        title={texts.import}
        subtitle={texts.importDetail}
        transfer={(api) => api.importHistory()}
        wordsFor={texts.imported}
        attempt={attempt}
        hasDivider
      />
      <TransferRow
        label="simkl:export"
        icon={upload}
        title={texts.export}
        subtitle={texts.exportDetail}
        transfer={(api) => api.exportHistory()}
        wordsFor={texts.exported}
        attempt={attempt}
        hasDivider={lastSyncAt !== undefined}
      />
      {lastSyncAt && <LabelNote inset="10px 16px" text={texts.lastSync(shortTime(lastSyncAt))} />}
    </SectionCard>
  );
}

/**
 * The row sets leading and onTap itself, from its icon and its transfer, so a caller can't pass
 * them.
 */
interface TransferRowProps extends Omit<SettingsRowProps, 'leading' | 'onTap'> {
  readonly icon: string;
  /** Answers how many titles it brought over. */
  readonly transfer: (api: SimklApi) => Promise<number>;
  /**
   * Gets the count even when it is 0, so the words have to cover a transfer that brought nothing.
   */
  readonly wordsFor: (count: number) => string;
  readonly attempt: Attempt;
}

function TransferRow({ icon, transfer, wordsFor, attempt, ...row }: TransferRowProps) {
  const providers = useProviders();
  const showAppSnackBar = useAppSnackBar();
  const isShown = useIsShown();
  const [isBusy, setIsBusy] = useState(false);
  const run = async () => {
    // Disabled, the row would lose the focus of the keyboard.
    if (isBusy) return;
    setIsBusy(true);
    // useAttempt catches what the work throws, so this await gets past a failure and the row is
    // released below.
    await attempt(async () => {
      const count = await transfer(providers.read(simklApiProvider));
      // Comes after the transfer, so that a new read of the connection can see its result. When
      // the transfer throws, neither this nor the notice happens.
      providers.invalidate(simklConnectionProvider);
      // isShown is a function and is asked after the wait. A value from the time of the press
      // would not know that somebody has left the page since.
      if (isShown()) showAppSnackBar(wordsFor(count));
    });
    setIsBusy(false);
  };
  return (
    <SettingsRow
      {...row}
      leading={
        isBusy ? <ProgressCircle size={ICON_SIZE} /> : <Icon image={icon} size={ICON_SIZE} />
      }
      onTap={() => void run()}
    />
  );
}

/** "16/12/2026 09:05", in both languages. */
function shortTime(time: Date): string {
  // The fixed locale gives two digits, 24 hours and the day before the month, whatever language
  // the device has. The time zone is still that of the device.
  const timeOfDay = time.toLocaleTimeString('en-GB', { hour: '2-digit', minute: '2-digit' });
  return `${time.toLocaleDateString('en-GB')} ${timeOfDay}`;
}
