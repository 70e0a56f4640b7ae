/*
 * Offers one pill that sets or changes a profile's PIN and, for a protected profile, a second one
 * that removes it. A chosen PIN is not saved here: it goes up through `onPinChosen` and comes back
 * as `newPin`, waiting for the form around it to be submitted. Removal does not wait for that
 * form. It asks for a password and then runs through `useFormAction`, whose error text stands
 * above the links.
 */
import type { Profile } from '../../account/profiles/profile.ts';
import { removeProfilePin } from '../../account/profiles/save_profile.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { FormError, FormLinks } from '../../orvy_design/pages/form_parts.tsx';
import { PillButton } from '../../orvy_design/pages/pill_button.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { askForPassword } from '../account/password_dialog.tsx';
import { useFormAction } from '../account/use_form_action.ts';
import { promptPin } from './prompt_pin.tsx';

interface PinLinksProps {
  /** None while it is being made. */
  readonly profile: Profile | undefined;
  readonly name: string;
  /** Chosen, but not saved yet; empty for none. */
  readonly newPin: string;
  readonly onPinChosen: (pin: string) => void;
}

/** Keeps a profile for whoever knows its PIN, or no more. */
export function PinLinks({ profile, name, newPin, onPinChosen }: PinLinksProps) {
  const { profiles: texts } = useTexts();
  const router = useRouter();
  const providers = useProviders();
  const { run, errorText } = useFormAction('password');
  // A profile that is still being made has no stored PIN, so it counts as unprotected and gets no
  // link for removal.
  const isProtected = profile?.isProtected ?? false;
  const choosePin = async () => {
    // The name comes from the draft, so the title follows what is typed; one of nothing but spaces
    // falls back to the words for a new profile.
    const title = texts.newPinFor(name.trim() || texts.newProfile);
    const pin = await promptPin(providers, router, { title, isNew: true });
    if (pin !== undefined) onPinChosen(pin);
  };
  const removePin = async ({ id }: Profile) => {
    const password = await askForPassword(router, {
      title: texts.removePinQuestion,
      message: texts.askPassword,
      confirmLabel: texts.removePin,
    });
    if (password !== undefined) run(() => removeProfilePin(providers, id, password));
  };
  // These words show while `newPin` is empty; after a choice the pill names the waiting PIN
  // instead.
  const wordsForSetting = isProtected ? texts.changePin : texts.setPin;
  return (
    <div>
      <FormError text={errorText} />
      <FormLinks>
        <PillButton
          // What has removed the PIN turns into what sets one, so that a remote stays there.
          key={isProtected ? 'change' : 'last'}
          focusId="profile:pin"
          text={newPin === '' ? wordsForSetting : texts.pinIsGoingToBe(newPin)}
          onSelect={() => void choosePin()}
        />
        {profile && isProtected && (
          <PillButton
            key="last"
            focusId="profile:remove-pin"
            text={texts.removePin}
            onSelect={() => void removePin(profile)}
          />
        )}
      </FormLinks>
    </div>
  );
}
