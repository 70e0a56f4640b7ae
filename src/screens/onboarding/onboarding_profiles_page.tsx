/*
 * Makes the first profile from a name and a picture, or shows AccountMissingPage while the account
 * is reported missing. ProfileFields edits a draft that the form owns, and submit turns its name
 * into a ProfileName before openFirstProfile gets it. Errors come in two places: a name against
 * the rule shows at the fields, a failed action in the line above the button.
 */
import { useState } from 'react';
import { accountMissingProvider } from '../../account/auth/account_bootstrap.ts';
import { openFirstProfile } from '../../account/profiles/open_first_profile.ts';
import { ProfileName } from '../../account/profiles/profile_values.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { Form, FormError, SubmitButton } from '../../orvy_design/pages/form_parts.tsx';
import { StepScaffold } from '../../orvy_design/pages/step_scaffold.tsx';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { AccountMissingPage } from '../account/account_missing_page.tsx';
import { useFormAction } from '../account/use_form_action.ts';
import { useProfileDraft } from '../profiles/profile_draft.ts';
import { ProfileFields } from '../profiles/profile_fields.tsx';

/** Asks whoever made an account for a name and a picture, the last thing before the app opens. */
export function OnboardingProfilesPage() {
  const isMissing = useProvider(accountMissingProvider);
  // The form is a component of its own, so its hooks run only while it is shown.
  return isMissing ? <AccountMissingPage /> : <FirstProfileForm />;
}

function FirstProfileForm() {
  const { profiles: texts } = useTexts();
  const providers = useProviders();
  const draft = useProfileDraft();
  const [nameError, setNameError] = useState<string>();
  const { run, isBusy, errorText } = useFormAction('password');
  // Serves the fields and the button alike. A name that can't be parsed sets the error and never
  // reaches run; a valid one clears the old error first, then starts the action with the parsed
  // name instead of the raw text.
  const submit = () => {
    const name = ProfileName.tryParse(draft.name);
    setNameError(name ? undefined : texts.nameRule);
    if (name) run(() => openFirstProfile(providers, { name, avatarKey: draft.avatarKey }));
  };
  return (
    <StepScaffold isWide title={texts.firstTitle} message={texts.firstMessage}>
      <Form>
        <ProfileFields draft={draft} nameError={nameError} onSubmitted={submit} />
        <FormError text={errorText} />
        <SubmitButton text={texts.letsGo} isBusy={isBusy} onSubmit={submit} />
      </Form>
    </StepScaffold>
  );
}
