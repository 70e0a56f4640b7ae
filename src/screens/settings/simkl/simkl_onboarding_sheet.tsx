/*
 * Leads whoever has just linked Simkl through two optional transfers, as a small state machine
 * inside one dialog. The counts of the preview choose the first step, and each offer names its own
 * successor, so sending and skipping follow the same chain to 'done'. A failed transfer leaves the
 * step as it is and shows the reason, which makes the same button a retry. The dialog offers its
 * way out, onClose, on the last step alone.
 */
import { useEffect, useState } from 'react';
import type { SimklApi, SimklSyncPreview } from '../../../account/simkl/simkl_api.ts';
import { enumeration, type ValueOf } from '../../../core/enumeration/enumeration.ts';
import { describeErrorMessage } from '../../../core/errors/describe_error.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { FilledButton, TextButton } from '../../../orvy_design/controls/button.tsx';
import { AlertDialog, DialogButtons } from '../../../orvy_design/dialogs/alert_dialog.tsx';
import { ProgressCircle } from '../../../orvy_design/progress/progress_circle.tsx';
import styles from './simkl_onboarding_sheet.module.css';

export const WizardStep = enumeration('WizardStep', ['loading', 'export', 'import', 'done']);
export type WizardStep = ValueOf<typeof WizardStep>;

interface SimklOnboardingSheetProps {
  readonly api: SimklApi;
  readonly onClose: () => void;
}

/** Offers to bring over what was watched before the link was made: to Simkl, then from there. */
export function SimklOnboardingSheet({ api, onClose }: SimklOnboardingSheetProps) {
  const texts = useTexts();
  const { simkl } = texts;
  const [step, setStep] = useState<WizardStep>('loading');
  // These zeros hold until the preview arrives. The offers are already built from them, but
  // 'loading' has no offer, so they are not shown.
  const [preview, setPreview] = useState<SimklSyncPreview>({ orvyCompleted: 0, simklCompleted: 0 });
  const [isBusy, setIsBusy] = useState(false);
  const [errorText, setErrorText] = useState<string>();
  useEffect(() => {
    const begin = (found: SimklSyncPreview) => {
      setPreview(found);
      // With 3 titles here and 0 at Simkl the steps are 'export', 'done'; with 0 and 5 they are
      // 'import', 'done'; with 0 and 0 it is 'done' at once. It takes the counts from found,
      // because preview still holds the old ones during this call.
      setStep(found.orvyCompleted >= 1 ? 'export' : stepAfterExport(found));
    };
    // A failed preview also ends at 'done', since 'loading' has no button and would leave nobody a
    // way to close the dialog.
    api.syncPreview().then(begin, () => setStep('done'));
  }, [api]);

  const transfer = async (offer: Offer) => {
    setIsBusy(true);
    setErrorText(undefined);
    try {
      await offer.send();
      // Reached only when send() has resolved. After a rejection the step stays, and so do both of
      // its buttons.
      setStep(offer.next);
    } catch (error) {
      setErrorText(offer.failed(describeErrorMessage(texts, error)));
    }
    // Runs after success and failure alike, because the catch above keeps the rejection inside.
    setIsBusy(false);
  };
  const skip = (offer: Offer) => {
    // Who doesn't import still reads in the end why it failed.
    if (step === 'export') setErrorText(undefined);
    setStep(offer.next);
  };
  // 'loading' and 'done' have no entry, so a lookup gives undefined for them, and the two offer
  // buttons disappear.
  const offers: Partial<Record<WizardStep, Offer>> = {
    export: {
      message: simkl.offerExport(preview.orvyCompleted),
      label: simkl.exportNow,
      send: () => api.exportHistory(),
      failed: simkl.exportFailed,
      next: stepAfterExport(preview),
    },
    import: {
      message: simkl.offerImport(preview.simklCompleted),
      label: simkl.importNow,
      send: () => api.importHistory(),
      failed: simkl.importFailed,
      next: 'done',
    },
  };
  const offer = offers[step];
  return (
    <AlertDialog title={simkl.isConnected}>
      {step === 'loading' ? (
        <div className={styles.loading}>
          <ProgressCircle size={28} />
        </div>
      ) : (
        <p className={styles.message}>{offer?.message ?? simkl.historyIsSent}</p>
      )}
      {errorText !== undefined && (
        <p role="alert" className={styles.error}>
          {errorText}
        </p>
      )}
      {offer && (
        <DialogButtons>
          <TextButton aria-disabled={isBusy} onPressed={() => skip(offer)}>
            {simkl.skip}
          </TextButton>
          <FilledButton
            autoFocus
            isBusy={isBusy}
            aria-label={offer.label}
            onPressed={() => void transfer(offer)}
          >
            {!isBusy && offer.label}
          </FilledButton>
        </DialogButtons>
      )}
      {step === 'done' && (
        <DialogButtons>
          <FilledButton autoFocus onPressed={onClose}>
            {simkl.done}
          </FilledButton>
        </DialogButtons>
      )}
    </AlertDialog>
  );
}

/** What one step would do. */
interface Offer {
  readonly message: string;
  readonly label: string;
  readonly send: () => Promise<unknown>;
  /**
   * Gets the reason already put into words and sets it into the sentence of its own step.
   */
  readonly failed: (reason: string) => string;
  readonly next: WizardStep;
}

/**
 * Serves both as the way past an export and as the first step when there is nothing to export.
 */
function stepAfterExport({ simklCompleted }: SimklSyncPreview): WizardStep {
  return simklCompleted >= 1 ? 'import' : 'done';
}
