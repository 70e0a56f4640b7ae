/*
 * Login and registration are one screen in two modes. Changing between them replaces the route, so
 * that back doesn't lead through the other form, and takes the typed address along as the route's
 * extra.
 */
import { useTexts } from '../../core/texts/use_texts.ts';
import { StepScaffold } from '../../orvy_design/pages/step_scaffold.tsx';
import { useRouter, useRouterState } from '../../platform/navigator/use_page.ts';
import { AccountForm } from './account_form.tsx';
import type { AccountFormMode } from './account_form_mode.ts';

export function SignInPage() {
  return <AccountFormScreen mode="login" />;
}

export function RegisterPage() {
  return <AccountFormScreen mode="register" />;
}

/**
 * Keyed by the mode that is left: from login the way goes to /register.
 */
const OTHER_PATHS: Readonly<Record<AccountFormMode, string>> = {
  login: '/register',
  register: '/login',
};

function AccountFormScreen({ mode }: { mode: AccountFormMode }) {
  const { account: texts } = useTexts();
  const router = useRouter();
  // May hold anything or nothing; what isn't a string leaves the email field empty.
  const { extra } = useRouterState();
  const isLogin = mode === 'login';
  return (
    <StepScaffold
      title={isLogin ? texts.logIn : texts.createAccount}
      message={isLogin ? texts.logInMessage : texts.createAccountMessage}
      onBack={() => router.pop() || router.go('/')}
    >
      <AccountForm
        mode={mode}
        initialEmail={typeof extra === 'string' ? extra : ''}
        onOtherMode={(email) => void router.replace(OTHER_PATHS[mode], email)}
      />
    </StepScaffold>
  );
}
