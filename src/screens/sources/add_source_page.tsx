/*
 * Offers the kinds of source to choose from and pushes the address of the chosen kind's form, so
 * that going back returns to this choice.
 */
import { useTexts } from '../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { SourceKindChoice } from './source_kind_choice.tsx';

export function AddSourcePage() {
  const { sourcePages: words } = useTexts();
  const router = useRouter();
  return (
    <SettingsSubpageScaffold title={words.add} backLabel={words.sources}>
      <SourceKindChoice onChosen={(kind) => void router.push(`/settings/sources/add/${kind}`)} />
    </SettingsSubpageScaffold>
  );
}
