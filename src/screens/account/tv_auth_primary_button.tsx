/*
 * Draws the account form's submit button for a TV, where TvFocusable takes the selection and the
 * styled element inside only gives the looks. It is marked as an entry point of the page's focus
 * region.
 */
import login from '@material-symbols/svg-400/rounded/login.svg';
import { useTexts } from '../../core/texts/use_texts.ts';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import { radii } from '../../orvy_design/theme/app_theme.ts';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import type { AccountFormMode } from './account_form_mode.ts';
import styles from './tv_auth_primary_button.module.css';

interface TvAuthPrimaryButtonProps {
  /**
   * Changes the wording only; the icon and the focus label are the same for both modes.
   */
  readonly mode: AccountFormMode;
  /** Does nothing while a submission runs; the button keeps the focus then. */
  readonly onSelect: () => void;
}

export function TvAuthPrimaryButton({ mode, onSelect }: TvAuthPrimaryButtonProps) {
  const { account } = useTexts();
  return (
    <TvFocusable
      region="tv-page"
      label="account:submit"
      borderRadius={radii.pill}
      isEntryPoint
      priority={0}
      focusScale={1}
      onSelect={onSelect}
    >
      <div className={styles.button}>
        <Icon image={login} size={24} />
        {mode === 'login' ? account.logIn : account.createAccount}
      </div>
    </TvFocusable>
  );
}
