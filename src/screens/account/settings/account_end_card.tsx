/*
 * Offers logging out and deleting the account as two rows. Logging out is left entirely to
 * useLogOut. Deleting goes through useAccountDeletion, which asks for the password, calls the
 * session notifier and reports the result in a snack bar.
 */
import deleteForever from '@material-symbols/svg-400/rounded/delete_forever.svg';
import logout from '@material-symbols/svg-400/rounded/logout.svg';
import { useState } from 'react';
import { accountSessionProvider } from '../../../account/auth/account_session.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useAppSnackBar } from '../../../orvy_design/notices/use_app_snack_bar.ts';
import { ActionRow } from '../../../orvy_design/rows/action_row.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { askForPassword } from '../password_dialog.tsx';
import { useLogOut } from '../use_log_out.ts';

/** The ways out of an account. */
export function AccountEndCard() {
  const { account: texts } = useTexts();
  const logOut = useLogOut();
  const { isDeleting, confirmAndDeleteAccount } = useAccountDeletion();
  return (
    <SectionCard>
      <ActionRow
        label="account:log-out"
        icon={logout}
        title={texts.logOut}
        hasDivider
        onTap={logOut}
      />
      <ActionRow
        label="account:delete"
        icon={deleteForever}
        title={texts.deleteAccount}
        isDestructive
        isBusy={isDeleting}
        onTap={() => void confirmAndDeleteAccount()}
      />
    </SectionCard>
  );
}

/**
 * Keeps the busy flag next to the steps that set it; the card just draws it on the delete row.
 */
function useAccountDeletion() {
  const { account: texts } = useTexts();
  const router = useRouter();
  const providers = useProviders();
  const showAppSnackBar = useAppSnackBar();
  const [isDeleting, setIsDeleting] = useState(false);
  const confirmAndDeleteAccount = async () => {
    const password = await askForPassword(router, {
      title: texts.deleteQuestion,
      message: texts.deleteMessage,
      confirmLabel: texts.delete,
      tone: 'destructive',
    });
    // Undefined means that the question was cancelled: nothing is deleted and no message appears.
    if (password === undefined) return;
    // Set after the answer, so the row isn't busy while the dialog is still open.
    setIsDeleting(true);
    try {
      await providers.read(accountSessionProvider.notifier).deleteAccount(password);
    } catch {
      // Any failure gets this one message, a refused password as well as a lost connection.
      showAppSnackBar(texts.notDeleted);
      return;
    } finally {
      // Runs after success and also after the return in the catch, so the row can't stay busy.
      setIsDeleting(false);
    }
    // The return in the catch keeps a failed deletion from getting here.
    showAppSnackBar(texts.deleted);
  };
  return { isDeleting, confirmAndDeleteAccount };
}
