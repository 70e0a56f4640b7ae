import { deleteProfile } from '../../account/profiles/delete_profile.ts';
import type { Profile } from '../../account/profiles/profile.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { askToConfirm } from '../../orvy_design/dialogs/show_dialog.tsx';
import { FormError, FormLinks } from '../../orvy_design/pages/form_parts.tsx';
import { PillButton } from '../../orvy_design/pages/pill_button.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProviders } from '../../platform/providers/react.tsx';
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
    const isConfirmed = await askToConfirm(router, {
      title: texts.deleteQuestion,
      message: texts.deleteMessage(profile.name),
      confirmLabel: texts.delete,
      tone: 'destructive',
    });
    if (!isConfirmed) return;
    run(async () => {
      await deleteProfile(providers, profile);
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
