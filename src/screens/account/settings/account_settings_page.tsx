/*
 * Shows the cards of the account to somebody signed in, and GuestAccount to anybody else. The
 * current user decides both the content and the description, and the page follows when that
 * provider changes.
 */
import { currentAccountUserProvider } from '../../../account/auth/current_account_user.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import { AccountDevicesCard } from './account_devices_card.tsx';
import { AccountEndCard } from './account_end_card.tsx';
import { CredentialsCard } from './credentials_card.tsx';
import { GuestAccount } from './guest_account.tsx';
import { StartupCard } from './startup_card.tsx';

/** The account of whoever is signed in; the way to one for a guest. */
export function AccountSettingsPage() {
  const { account: texts, settings } = useTexts();
  // Passed down as a prop, so CredentialsCard can rely on having a user and needs no case for a
  // guest.
  const user = useProvider(currentAccountUserProvider);
  return (
    <SettingsSubpageScaffold
      title={settings.account}
      description={user ? undefined : texts.guestDescription}
    >
      {user ? (
        <>
          <CredentialsCard user={user} />
          <StartupCard />
          <AccountDevicesCard />
          <AccountEndCard />
        </>
      ) : (
        <GuestAccount />
      )}
    </SettingsSubpageScaffold>
  );
}
