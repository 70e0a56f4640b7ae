/*
 * Asks in a dialog of destructive tone and runs the given action only after a yes. The action is
 * awaited, so its failure reaches the caller, while a no simply resolves.
 */
import clearIcon from '@material-symbols/svg-400/rounded/history_toggle_off.svg';
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { askToConfirm } from '../../orvy_design/dialogs/show_dialog.tsx';
import type { Router } from '../../platform/navigator/router.ts';

/** To be asked before a title is forgotten: positions don't come back. */
export async function confirmClearProgress(
  router: Router,
  { progress }: OrvyL10n,
  onConfirmed: () => Promise<void> | void,
): Promise<void> {
  const isConfirmed = await askToConfirm(router, {
    title: progress.clearQuestion,
    message: progress.clearMessage,
    confirmLabel: progress.clear,
    confirmIcon: clearIcon,
    tone: 'destructive',
  });
  if (isConfirmed) await onConfirmed();
}
