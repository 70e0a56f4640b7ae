/*
 * Shows the page that asks who is watching, and its route inside the app with a way back. If the
 * account is missing, another page takes its place. Otherwise the tiles come from the profile
 * list, and a press goes either to the editor or to `useProfileSelection`, depending on the local
 * editing mode. That hook also keeps the choice to be remembered and tells which tile is busy.
 */
import { useState } from 'react';
import { accountMissingProvider } from '../../account/auth/account_bootstrap.ts';
import { profileListProvider } from '../../account/profiles/profile_list.ts';
import { activeProfileProvider } from '../../account/profiles/profile_session.ts';
import { refreshSyncAction } from '../../account/profiles/refresh_sync_action.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { AnimatedPageBackdrop } from '../../orvy_design/backdrop/animated_page_backdrop.tsx';
import { PageBackButton } from '../../orvy_design/controls/page_back_button.tsx';
import { useAppSnackBar } from '../../orvy_design/notices/use_app_snack_bar.ts';
import { PillButton } from '../../orvy_design/pages/pill_button.tsx';
import { useErrorSnackBar } from '../../orvy_design/pages/use_error_snack_bar.ts';
import { ToggleRow } from '../../orvy_design/rows/toggle_row.tsx';
import { BackNavigationScope } from '../../orvy_design/shells/desktop/back_navigation_scope.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { AccountMissingPage } from '../account/account_missing_page.tsx';
import { useLogOut } from '../account/use_log_out.ts';
import { openProfileEditor } from './open_profile_editor.ts';
import styles from './profile_selection_page.module.css';
import { NewProfileTile, ProfileTile } from './profile_tile.tsx';
import { type ProfileSelectionProps, useProfileSelection } from './use_profile_selection.ts';

/** From inside the app, where one can also go back. */
export function ProfileSelectionRoute() {
  const { common } = useTexts();
  const router = useRouter();
  const page = <ProfileSelectionPage mode="inApp" />;
  // The TV layout gets the page alone, without the back button or its scope. The hooks above have
  // to come before this return, so that their order stays the same.
  if (useIsTvLayout()) return page;
  const leave = () => {
    // With nothing to go back to, as when the app was opened right here, home is the way out.
    if (!router.pop()) router.go('/home');
  };
  return (
    <BackNavigationScope onBack={leave}>
      {page}
      <div className={styles.back}>
        <PageBackButton label={common.back} onPressed={leave} />
      </div>
    </BackNavigationScope>
  );
}

/** Asks who is watching, as soon as that is known. */
export function ProfileSelectionPage(props: ProfileSelectionProps) {
  // The check sits in a component of its own, so the hooks of `ProfileSelection` do not run for a
  // missing account and no profile is opened by itself behind that page.
  const isMissing = useProvider(accountMissingProvider);
  return isMissing ? <AccountMissingPage /> : <ProfileSelection {...props} />;
}

function ProfileSelection(props: ProfileSelectionProps) {
  const { profiles: texts, account } = useTexts();
  const router = useRouter();
  const isTv = useIsTvLayout();
  const profiles = useProvider(profileListProvider);
  const activeId = useProvider(activeProfileProvider, (active) => active?.id);
  // Lives as long as the page does, so coming back to a newly mounted one starts with choosing,
  // not editing.
  const [isEditing, setIsEditing] = useState(false);
  const { busyId, remember, setRemember, chooseProfile } = useProfileSelection(props, profiles);
  const refresh = useRefresh();
  const logOut = useLogOut();
  // The focus on a TV starts at the profile in use, or at the first one if that is unknown. An
  // empty list gives undefined, and then no profile tile asks for the focus.
  const first = profiles.find(({ id }) => id === activeId) ?? profiles[0];
  // One press handler serves two modes: while editing, a tile opens the editor with its profile,
  // and the tile for a new one opens it without any in both modes.
  return (
    <AnimatedPageBackdrop>
      <main className={styles.page} aria-label={texts.whoWatches}>
        <h1>{texts.whoWatches}</h1>
        <div className={styles.tiles}>
          {profiles.map((profile) => (
            <ProfileTile
              key={profile.id}
              profile={profile}
              isEditing={isEditing}
              isBusy={busyId === profile.id}
              autofocus={isTv && profile === first}
              onSelect={() =>
                isEditing ? void openProfileEditor(router, profile) : chooseProfile(profile)
              }
            />
          ))}
          <NewProfileTile onSelect={() => void openProfileEditor(router)} />
        </div>
        <div className={styles.remember}>
          <ToggleRow
            label="profiles:remember"
            title={texts.remember}
            value={remember}
            onChanged={setRemember}
          />
        </div>
        <div className={styles.links}>
          <PillButton
            focusId="profiles:manage"
            text={isEditing ? texts.done : texts.manage}
            onSelect={() => setIsEditing(!isEditing)}
          />
          <PillButton focusId="profiles:refresh" text={texts.refreshSync} onSelect={refresh} />
          <PillButton focusId="profiles:log-out" text={account.logOut} onSelect={logOut} />
        </div>
      </main>
    </AnimatedPageBackdrop>
  );
}

/**
 * Returns a function that starts a refresh and reports how it ended in a snack bar.
 */
function useRefresh(): () => void {
  const { profiles: texts } = useTexts();
  const providers = useProviders();
  const showAppSnackBar = useAppSnackBar();
  const showErrorSnackBar = useErrorSnackBar();
  // The promise is not handed to the caller, so a failure has to be caught here; otherwise it
  // would end as an unhandled rejection.
  return () =>
    void refreshSyncAction(providers)
      .then(() => showAppSnackBar(texts.refreshed))
      .catch(showErrorSnackBar);
}
