import { appSurfaceOf } from '../../core/environment/surface_detection.ts';
import { showDialog } from '../../orvy_design/dialogs/show_dialog.tsx';
import type { Router } from '../../platform/navigator/router.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { type PinDialogProps, ProfilePinDialog } from './profile_pin_dialog.tsx';
import { ProfilePinPadDialog } from './profile_pin_pad_dialog.tsx';

/** Asks for a PIN in the way that suits the surface. None: it was given up. */
export function promptPin(
  providers: Reader,
  router: Router,
  question: Omit<PinDialogProps, 'onEntered'>,
): Promise<string | undefined> {
  const Dialog = appSurfaceOf(providers) === 'tv' ? ProfilePinPadDialog : ProfilePinDialog;
  return showDialog<string>(router, (close) => <Dialog {...question} onEntered={close} />);
}
