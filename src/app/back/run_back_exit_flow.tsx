/*
 * Shows the exit dialog and awaits its answer before quitting, with one flag shared by all
 * callers.
 */
import { quitApp } from '../../core/notifications/quit_app.ts';
import { showDialog } from '../../orvy_design/dialogs/show_dialog.tsx';
import type { Router } from '../../platform/navigator/router.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { ExitDialog } from './exit_dialog.tsx';

let isAsking = false;

/** Asks whether to quit, once at a time, and quits. */
export async function runBackExitFlow(providers: Reader, router: Router): Promise<void> {
  if (isAsking) return;
  // Set before the first await, so a second back press finds it and returns at once.
  isAsking = true;
  try {
    const wantsToQuit = await showDialog<boolean>(router, (close) => (
      <ExitDialog onAnswer={close} />
    ));
    if (wantsToQuit) await quitApp(providers);
  } finally {
    // Also reset after a failure; otherwise no later press could ask again.
    isAsking = false;
  }
}
