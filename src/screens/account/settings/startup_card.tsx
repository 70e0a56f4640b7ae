/*
 * Offers two ways to start with the remembered profile: asking for its PIN or showing all
 * profiles. The card joins the remembered entry with the profile list by id, and writes a choice
 * back through the notifier. It keeps no state of its own, so the selection shown is the one the
 * provider holds.
 */
import { profileListProvider } from '../../../account/profiles/profile_list.ts';
import { rememberedProfileProvider } from '../../../account/profiles/remembered_profile.ts';
import type { RememberedProtectedProfileMode } from '../../../account/profiles/remembered_profile_store.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useErrorSnackBar } from '../../../orvy_design/pages/use_error_snack_bar.ts';
import { ChoiceGroup } from '../../../orvy_design/rows/choice_group.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';

/** What a start does with a remembered profile that has a PIN; nothing to choose for others. */
export function StartupCard() {
  const { account: texts } = useTexts();
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  const remembered = useProvider(rememberedProfileProvider, ({ value }) => value);
  // A remembered profile that is no longer in the list gives undefined, and the card disappears as
  // it does for one without a PIN.
  const profile = useProvider(profileListProvider).find(({ id }) => id === remembered?.profileId);
  // Stands after all the hooks, which have to run on every render.
  if (!remembered || !profile?.isProtected) return null;
  return (
    <SectionCard title={texts.startup}>
      <ChoiceGroup<RememberedProtectedProfileMode>
        selected={remembered.mode}
        options={[
          { value: 'promptPin', label: texts.askPinOf(profile.name) },
          { value: 'returnToSelector', label: texts.showAllProfiles },
        ]}
        onChanged={(mode) => {
          providers.read(rememberedProfileProvider.notifier).setMode(mode).catch(showErrorSnackBar);
        }}
      />
    </SectionCard>
  );
}
