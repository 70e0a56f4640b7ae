/*
 * Wraps DeviceCodeView in a titled step page whose link to the email form replaces this page with
 * the login page.
 */
import { useTexts } from '../../core/texts/use_texts.ts';
import { StepScaffold } from '../../orvy_design/pages/step_scaffold.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { DeviceCodeView } from './device_code_view.tsx';

/** Signs a TV in without typing on it. */
export function DeviceCodeSignInPage() {
  const { account: texts } = useTexts();
  const router = useRouter();
  // Back falls through to the start page when pop answers something falsy, for example without an
  // earlier page to return to.
  return (
    <StepScaffold
      title={texts.scanTitle}
      message={texts.scanMessage}
      onBack={() => router.pop() || router.go('/')}
    >
      <DeviceCodeView onUseEmail={() => void router.replace('/login')} />
    </StepScaffold>
  );
}
