/*
 * Holds the form that makes a new profile or edits an existing one, depending on whether there is
 * an `id`. Name and picture live in the draft, the new PIN in a state of its own, and nothing of
 * the three is stored before `submit`. That checks the name first, asks for a password if a
 * guarded profile gets a new PIN, then saves and leaves the page.
 */
import { useState } from 'react';
import { isGuardedProfile } from '../../account/profiles/guarded_profile.ts';
import type { Profile } from '../../account/profiles/profile.ts';
import { profileListProvider } from '../../account/profiles/profile_list.ts';
import { ProfileName, ProfilePin } from '../../account/profiles/profile_values.ts';
import { createProfile, updateProfile } from '../../account/profiles/save_profile.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { Form, FormError, SubmitButton } from '../../orvy_design/pages/form_parts.tsx';
import { StepScaffold } from '../../orvy_design/pages/step_scaffold.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { askForPassword } from '../account/password_dialog.tsx';
import { useFormAction } from '../account/use_form_action.ts';
import { DeleteProfileLink } from './delete_profile_link.tsx';
import { PinLinks } from './pin_links.tsx';
import { useProfileDraft } from './profile_draft.ts';
import { ProfileFields } from './profile_fields.tsx';

export interface ProfileEditorPageProps {
  /** None makes a new one. */
  readonly id?: string;
  /** As whoever opened the page knew it. */
  readonly profile?: Profile | undefined;
}

/** Makes a profile, or changes one. */
export function ProfileEditorPage({ id, profile: handedOn }: ProfileEditorPageProps) {
  const { profiles: texts } = useTexts();
  const router = useRouter();
  const providers = useProviders();
  const profiles = useProvider(profileListProvider);
  // The entry in the list wins over the one handed on, so that changes made while the page is open
  // show up; the other fills in while the list does not have it.
  const profile = profiles.find((known) => known.id === id) ?? handedOn;
  // The name is taken from the profile once, so a later change of the list does not overwrite what
  // was typed.
  const draft = useProfileDraft(profile);
  const [pin, setPin] = useState('');
  const [nameError, setNameError] = useState<string>();
  const { run, isBusy, errorText } = useFormAction('password');

  const leave = () => {
    if (!router.pop()) router.go('/profiles/select');
  };
  const submit = async () => {
    const name = ProfileName.tryParse(draft.name);
    // A valid name also clears the error of an earlier attempt.
    setNameError(name ? undefined : texts.nameRule);
    if (!name) return;
    const edit = { name, avatarKey: draft.avatarKey, pin: ProfilePin.tryParse(pin) };
    let password: string | undefined;
    // A change of name or picture alone asks for no password, and neither does a new profile,
    // which has no `id`.
    if (edit.pin && id !== undefined && isGuardedProfile(providers, id)) {
      const question = { title: texts.changePin, message: texts.askPassword };
      password = await askForPassword(router, { ...question, confirmLabel: texts.save });
      if (password === undefined) return;
    }
    // Leaving comes after the awaited save, so a failed one keeps the page and its draft open.
    run(async () => {
      if (id === undefined) await createProfile(providers, edit);
      else await updateProfile(providers, id, edit, password);
      leave();
    });
  };
  return (
    <StepScaffold
      isWide
      title={id === undefined ? texts.newProfile : texts.editProfile}
      message={texts.editorMessage}
      onBack={leave}
    >
      <Form>
        <ProfileFields draft={draft} nameError={nameError} onSubmitted={() => void submit()} />
        <PinLinks profile={profile} name={draft.name} newPin={pin} onPinChosen={setPin} />
        <FormError text={errorText} />
        <SubmitButton text={texts.save} isBusy={isBusy} onSubmit={() => void submit()} />
      </Form>
      {profile && profiles.length > 1 && <DeleteProfileLink profile={profile} onDeleted={leave} />}
    </StepScaffold>
  );
}
