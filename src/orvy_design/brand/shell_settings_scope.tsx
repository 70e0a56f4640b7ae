import { createContext, useContext, useRef, type ReactNode } from 'react';
import { sameValue } from '../../platform/providers/same_value.ts';

export interface ShellSettings {
  /** Whether the app works in the background. */
  readonly isBusy: boolean;
  /** What it works on, for people to read. */
  readonly taskLabels: readonly string[];
}

const ShellSettingsContext = createContext<ShellSettings>({ isBusy: false, taskLabels: [] });

/** Tells every page below it what goes on in the background. */
export function ShellSettingsScope(props: ShellSettings & { children: ReactNode }) {
  const { isBusy, taskLabels, children } = props;
  const settings = useUnchanged({ isBusy, taskLabels });
  return <ShellSettingsContext value={settings}>{children}</ShellSettingsContext>;
}

export function useShellSettings(): ShellSettings {
  return useContext(ShellSettingsContext);
}
