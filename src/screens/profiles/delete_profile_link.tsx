/*
 * Offers to delete a profile and asks before doing so. A guarded profile needs a password, and its
 * dialog also serves as the confirmation; any other gets a plain question. Only then does the
 * action from useFormAction start, with its error shown above the link.
 */
import { deleteProfile } from '../../account/profiles/delete_profile.ts';
import { isGuardedProfile } from '../../account/profiles/guarded_profile.ts';
import type { Profile } from '../../account/profiles/profile.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { askToConfirm } from '../../orvy_design/dialogs/show_dialog.tsx';
import { FormError, FormLinks } from '../../orvy_design/pages/form_parts.tsx';
import { PillButton } from '../../orvy_design/pages/pill_button.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { askForPassword } from '../account/password_dialog.tsx';
import { useFormAction } from '../account/use_form_action.ts';

interface DeleteProfileLinkProps {
  readonly profile: Profile;
  readonly onDeleted: () => void;
}

export function DeleteProfileLink({ profile, onDeleted }: DeleteProfileLinkProps) {
  const { profiles: texts } = useTexts();
  const router = useRouter();
  const providers = useProviders();
  const { run, errorText } = useFormAction('password');
  const deleteProfileInteractively = async () => {
    const question = {
      title: texts.deleteQuestion,
      message: texts.deleteMessage(profile.name),
      confirmLabel: texts.delete,
      tone: 'destructive',
    } as const;
    // Stays undefined for a profile that isn't guarded, and is passed on like that.
    let password: string | undefined;
    if (isGuardedProfile(providers, profile.id)) {
      // Only one dialog is shown, so its message has to carry the warning as well as the request
      // for the password.
      const message = `${question.message} ${texts.askPassword}`;
      password = await askForPassword(router, { ...question, message });
      // No password means no consent: nothing is deleted and no error appears.
      if (password === undefined) return;
    } else if (!(await askToConfirm(router, question))) return;
    // The questions stay outside run, so that waiting for an answer isn't part of the action.
    // Inside it, onDeleted comes after the await, and a rejected deletion never reaches it.
    run(async () => {
      await deleteProfile(providers, profile, password);
      onDeleted();
    });
  };
  return (
    <div>
      <FormError text={errorText} />
      <FormLinks>
        <PillButton
          focusId="profile:delete"
          text={texts.deleteProfile}
          onSelect={() => void deleteProfileInteractively()}
        />
      </FormLinks>
    </div>
  );
}
