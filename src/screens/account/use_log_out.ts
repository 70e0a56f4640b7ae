/*
 * Ties the shared log-out to this place's texts, router and providers; nothing happens until the
 * returned function is called.
 */
import logout from '@material-symbols/svg-400/rounded/logout.svg';
import { confirmAndLogOut } from '../../account/auth/confirm_and_log_out.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { askToConfirm } from '../../orvy_design/dialogs/show_dialog.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProviders } from '../../platform/providers/react.tsx';

/** `const logOut = useLogOut()`: signs out once that was confirmed. */
export function useLogOut(): () => void {
  const { account: texts } = useTexts();
  const router = useRouter();
  const providers = useProviders();
  // Handed over as a function, so the dialog opens only when confirmAndLogOut asks for it, not
  // when the hook renders.
  const showLogOutConfirmation = () =>
    askToConfirm(router, {
      title: texts.logOutQuestion,
      message: texts.logOutMessage,
      confirmLabel: texts.logOut,
      tone: 'destructive',
      confirmIcon: logout,
    });
  return () => void confirmAndLogOut(providers, showLogOutConfirmation);
}
