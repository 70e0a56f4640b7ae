/*
 * Says that the server is silent and offers logging out as the one action. The busy line is
 * constant and nothing here asks the server, so whoever shows this page also has to take it away.
 */
import { useTexts } from '../../core/texts/use_texts.ts';
import { FormLinks, FormStatus } from '../../orvy_design/pages/form_parts.tsx';
import { PillButton } from '../../orvy_design/pages/pill_button.tsx';
import { StepScaffold } from '../../orvy_design/pages/step_scaffold.tsx';
import { useLogOut } from './use_log_out.ts';

/** Stands where the account is needed while the server fails. It leaves by itself. */
export function AccountMissingPage() {
  const { account: texts } = useTexts();
  // useLogOut is a hook called among the props, so the button may not become conditional; onSelect
  // gets what the hook returns.
  return (
    <StepScaffold title={texts.serverSilent} message={texts.serverSilentMessage}>
      <FormStatus isBusy text={texts.askingAgain} />
      <FormLinks>
        <PillButton
          isFirst
          focusId="account-missing:log-out"
          text={texts.logOut}
          onSelect={useLogOut()}
        />
      </FormLinks>
    </StepScaffold>
  );
}
