/*
 * Chooses the data folder by system, environment and home, which default to those of the running
 * process.
 */
import { homedir } from 'node:os';
import { isAbsolute, join } from 'node:path';

/** Where the system keeps data of its users' programs. */
export function defaultDataFolder(
  system: NodeJS.Platform = process.platform,
  environment: NodeJS.ProcessEnv = process.env,
  home = homedir(),
): string {
  if (system === 'win32') {
    return join(environment.LOCALAPPDATA ?? join(home, 'AppData', 'Local'), 'Orvy');
  }
  if (system === 'darwin') return join(home, 'Library', 'Application Support', 'Orvy');
  // A relative path would change with the folder the program starts in, so it counts as unset.
  const chosen = environment.XDG_DATA_HOME ?? '';
  return join(isAbsolute(chosen) ? chosen : join(home, '.local', 'share'), 'orvy');
}
