import { useTexts } from '../../core/texts/use_texts.ts';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { StepScaffold } from '../onboarding/step_scaffold.tsx';
import { DeviceCodeView } from './device_code_view.tsx';

/** Signs a TV in without typing on it. */
export function DeviceCodeSignInPage() {
  const { account: texts } = useTexts();
  const router = useRouter();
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
