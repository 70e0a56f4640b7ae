/*
 * Shows what stands in front of the app while its boot state keeps it closed, and fades from one
 * such screen to the next. The boot state picks the content and also gives the key, so another key
 * makes a new gate while the old one fades out beside it. The legal step needs to know the surface
 * first, so it may show the loader once more before it appears.
 */
import { AnimatePresence, motion, useIsPresent } from 'motion/react';
import type { ReactNode } from 'react';
import { motionAwareDuration } from '../../orvy_design/motion/motion_aware_duration.ts';
import { curves } from '../../orvy_design/theme/app_theme.ts';
import { valueKey } from '../../platform/providers/providers.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { LegalAcceptanceStep } from '../../screens/onboarding/legal_acceptance_step.tsx';
import type { GateBootState } from '../root/boot_state.ts';
import { surfaceDetectionProvider } from '../root/surface_detection.ts';
import { appSettingsProvider } from '../settings/app_settings_notifier.ts';
import styles from './boot_gate_content.module.css';
import { UpdateRequiredPage } from './screens.tsx';
import { FullScreenLoader } from './full_screen_loader.tsx';
import { SettingsLoadErrorPage } from './settings_load_error_page.tsx';

/**
 * Milliseconds, while motion counts in seconds: 200 is divided by 1000 and becomes a fade of 0.2
 * s.
 */
const SWITCH_MS = 200;

/** The one screen that stands before the app while a gate is closed. */
export function BootGateContent({ bootState }: { bootState: GateBootState }) {
  return (
    <AnimatePresence>
      <Gate key={valueKey(bootState)}>{contentOf(bootState)}</Gate>
    </AnimatePresence>
  );
}

function Gate({ children }: { children: ReactNode }) {
  // False once AnimatePresence keeps the gate only for its exit. It is then inert, so a button on
  // the fading screen can't be pressed or focused.
  const isPresent = useIsPresent();
  return (
    <motion.div
      className={styles.gate}
      inert={!isPresent}
      initial={{ opacity: 0 }}
      animate={{ opacity: 1 }}
      exit={{ opacity: 0 }}
      transition={{ duration: motionAwareDuration(SWITCH_MS) / 1000, ease: curves.standard }}
    >
      {children}
    </motion.div>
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
    case 'failed':
      return <SettingsLoadErrorPage errorText={bootState.errorText} />;
  }
}

function LegalGate() {
  // The settings are read when the user accepts, so this component doesn't draw again whenever
  // they change.
  const providers = useProviders();
  const detection = useProvider(surfaceDetectionProvider);
  // A reload that still holds an earlier value keeps the step on screen. A detection that ended
  // without a value falls through to 'mobile' below.
  if (detection.isLoading && !detection.hasValue) return <FullScreenLoader />;
  return (
    <LegalAcceptanceStep
      surface={detection.value ?? 'mobile'}
      onAccept={() => providers.read(appSettingsProvider.notifier).acceptLegal()}
    />
  );
}
