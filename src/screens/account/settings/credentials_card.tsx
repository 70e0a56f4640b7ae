/*
 * Shows the email address and a row for the password of the signed-in user, each leading to a page
 * of its own. The card changes nothing itself: the pages it opens do the work and close themselves
 * through the function they are given.
 */
import key from '@material-symbols/svg-400/rounded/key-fill.svg';
import mail from '@material-symbols/svg-400/rounded/mail-fill.svg';
import type { AccountUser } from '../../../core/session/account_session.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { showWholePage } from '../../../orvy_design/pages/whole_page.tsx';
import { IconBadge } from '../../../orvy_design/rows/icon_badge.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { SettingsRow } from '../../../orvy_design/rows/settings_row.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { EmailConfirmationPage } from './email_confirmation_page.tsx';
import { PasswordChangePage } from './password_change_page.tsx';

/**
 * Shared by both badges, so that the rows line up.
 */
const BADGE_SIZE = 36;

/** What somebody signs in with. */
export function CredentialsCard({ user }: { user: AccountUser }) {
  const { account: texts } = useTexts();
  const router = useRouter();
  // Reached only while the address is unconfirmed. Once it is confirmed, the row loses its tap
  // handler, chevron and accent together.
  const confirmEmail = () =>
    void showWholePage(router, (close) => (
      <EmailConfirmationPage email={user.email} onClose={close} />
    ));
  // The page gives no answer to wait for, so the promise is dropped with void.
  const changePassword = () =>
    void showWholePage(router, (close) => <PasswordChangePage onClose={close} />);
  return (
    <SectionCard>
      <SettingsRow
        label="account:email"
        title={user.email}
        subtitle={user.emailVerified ? texts.emailConfirmed : texts.emailNotConfirmed}
        leading={<IconBadge icon={mail} size={BADGE_SIZE} isAccent={!user.emailVerified} />}
        hasChevron={!user.emailVerified}
        hasDivider
        onTap={user.emailVerified ? undefined : confirmEmail}
      />
      <SettingsRow
        label="account:password"
        title={texts.changePassword}
        leading={<IconBadge icon={key} size={BADGE_SIZE} />}
        hasChevron
        onTap={changePassword}
      />
    </SectionCard>
  );
}
