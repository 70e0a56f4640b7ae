import { createContext, useContext, useState, type ReactNode } from 'react';
import { sameValue } from '../../platform/providers/same_value.ts';

interface ShellSettings {
  /** Whether the app works in the background. */
  readonly isBusy: boolean;
  /** What it works on, for people to read. */
  readonly taskLabels: readonly string[];
}

const ShellSettingsContext = createContext<ShellSettings>({ isBusy: false, taskLabels: [] });

/** Tells every page below it what goes on in the background. */
export function ShellSettingsScope(props: ShellSettings & { children: ReactNode }) {
  const { isBusy, taskLabels, children } = props;
  const [settings, setSettings] = useState({ isBusy, taskLabels });
  // Whoever reads it redraws only when it says something new.
  if (!sameValue(settings, { isBusy, taskLabels })) setSettings({ isBusy, taskLabels });
  return <ShellSettingsContext value={settings}>{children}</ShellSettingsContext>;
}

export function useShellSettings(): ShellSettings {
  return useContext(ShellSettingsContext);
}
