/*
 * Draws the screen that belongs to a closed gate and, for a while, the one before it, so that one
 * can fade into the other. The boot state comes in from outside; the component remembers the last
 * one drawn and moves it to the leaving place when a different one arrives. The end of the leaving
 * screen's animation removes it.
 */
import { type ReactNode, useState } from 'react';
import { surfaceDetectionProvider } from '../../../core/environment/surface_detection.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import { sameValue, valueKey } from '../../../platform/providers/providers.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { LegalAcceptanceStep, UpdateRequiredPage } from '../../routes/screens.tsx';
import styles from './boot_gate_content.module.css';
import type { GateBootState } from './boot_state.ts';
import { FullScreenLoader } from './full_screen_loader.tsx';
import { SecretsLockedPage } from './secrets_locked_page.tsx';
import { SettingsLoadErrorPage } from './settings_load_error_page.tsx';

/** The one screen that stands before the app while a gate is closed. Two of them cross-fade. */
export function BootGateContent({ bootState }: { bootState: GateBootState }) {
  // Trails the incoming boot state by one render at most; the difference between the two is what
  // reveals a change.
  const [present, setPresent] = useState(bootState);
  const [leaving, setLeaving] = useState<GateBootState>();
  // Setting state while rendering makes React render again at once, before anything is painted.
  // From 'loading' to 'legalRequired', present becomes 'legalRequired' and leaving 'loading'; in
  // the next pass both sides are equal, which stops the loop.
  if (!sameValue(present, bootState)) {
    setPresent(bootState);
    setLeaving(present);
  }
  // Both layers are siblings keyed by their state, so React keeps the elements of the old gate
  // when it becomes the leaving one instead of building it anew.
  return (
    <>
      {leaving && (
        <div
          key={valueKey(leaving)}
          inert
          className={`${styles.gate} ${styles.leaving}`}
          onAnimationEnd={(event) => {
            // Animation events bubble up from the content, and one that ends in there must not cut
            // the fade short.
            if (event.target === event.currentTarget) setLeaving(undefined);
          }}
        >
          {contentOf(leaving)}
        </div>
      )}
      <div key={valueKey(bootState)} className={styles.gate}>
        {contentOf(bootState)}
      </div>
    </>
  );
}

function contentOf(bootState: GateBootState): ReactNode {
  switch (bootState.kind) {
    case 'loading':
      return <FullScreenLoader />;
    case 'updateRequired':
      return <UpdateRequiredPage />;
    case 'legalRequired':
      return <LegalGate />;
    case 'secretsLocked':
      return <SecretsLockedPage />;
    case 'failed':
      return <SettingsLoadErrorPage errorText={bootState.errorText} />;
  }
}

function LegalGate() {
  const providers = useProviders();
  const detection = useProvider(surfaceDetectionProvider);
  // Only a first detection is waited for. If it failed, the step is shown for 'mobile'.
  if (detection.isLoading && !detection.hasValue) return <FullScreenLoader />;
  return (
    <LegalAcceptanceStep
      surface={detection.value ?? 'mobile'}
      onAccept={() => providers.read(appSettingsProvider.notifier).acceptLegal()}
    />
  );
}
