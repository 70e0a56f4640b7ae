/*
 * Shows the PIN settings of a profile as rows on a card: one row to set or change the PIN, and one
 * to remove it while the profile is protected. A new PIN is handed to the parent through
 * `onPinChosen` and returns as `newPin`, which changes the title and adds a note that it is not
 * saved. Removing goes another way: after a password it calls `removeProfilePin` directly, and a
 * failure appears below the card.
 */
import lock from '@material-symbols/svg-400/rounded/lock.svg';
import lockOpen from '@material-symbols/svg-400/rounded/lock_open.svg';
import type { Profile } from '../../account/profiles/profile.ts';
import { removeProfilePin } from '../../account/profiles/save_profile.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { ActionRow } from '../../orvy_design/rows/action_row.tsx';
import { SectionCard } from '../../orvy_design/rows/section_card.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { FormError } from '../account/form_parts.tsx';
import { askForPassword } from '../account/password_dialog.tsx';
import { useFormAction } from '../account/use_form_action.ts';
import { promptPin } from './prompt_pin.tsx';

interface PinRowsProps {
  /** None while it is being made. */
  readonly profile: Profile | undefined;
  readonly name: string;
  /** Chosen, but not saved yet. */
  readonly newPin: string | undefined;
  readonly onPinChosen: (pin: string) => void;
}

/** Keeps a profile for whoever knows its PIN, or no more. */
export function PinRows({ profile, name, newPin, onPinChosen }: PinRowsProps) {
  const { profiles: texts } = useTexts();
  const router = useRouter();
  const providers = useProviders();
  // Both the busy state and the error belong to the removal, as choosing a PIN never goes through
  // `run`.
  const { run, isBusy, errorText } = useFormAction('password');
  const isProtected = profile?.isProtected ?? false;
  const choosePin = async () => {
    const title = texts.newPinFor(name.trim() || texts.newProfile);
    const pin = await promptPin(providers, router, { title, isNew: true });
    // An undefined answer means that the question was given up, and an earlier choice of the
    // parent then stays as it was.
    if (pin !== undefined) onPinChosen(pin);
  };
  const removePin = async ({ id }: Profile) => {
    const password = await askForPassword(router, {
      title: texts.removePinQuestion,
      message: texts.removePinMessage,
      confirmLabel: texts.removePin,
    });
    // Without a password nothing is run, so giving up neither shows an error nor makes the row
    // busy.
    if (password !== undefined) run(() => removeProfilePin(providers, id, password));
  };
  // For an unprotected profile with a new PIN of 1234, the first row already says that it changes
  // the PIN, while the row for removal stays away because nothing is stored yet.
  return (
    <div>
      <SectionCard>
        <ActionRow
          label="profile:pin"
          icon={lock}
          title={isProtected || newPin ? texts.changePin : texts.setPin}
          subtitle={newPin && texts.pinNotSaved}
          hasDivider={isProtected}
          onTap={() => void choosePin()}
        />
        {profile && isProtected && (
          <ActionRow
            label="profile:remove-pin"
            icon={lockOpen}
            title={texts.removePin}
            isBusy={isBusy}
            onTap={() => void removePin(profile)}
          />
        )}
      </SectionCard>
      <FormError text={errorText} />
    </div>
  );
}
