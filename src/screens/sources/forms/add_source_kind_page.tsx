/*
 * Page for adding a source of one kind: it checks the kind it is given, then frames the matching
 * form in a settings subpage titled with that kind's label.
 */
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { RaisedFormCard } from '../../../orvy_design/panels/raised_form_card.tsx';
import { sourceKindLabel } from '../source_kinds.ts';
import { SourceNotFound } from '../source_not_found.tsx';
import { AddSourceForm, canAddKind } from './add_source_forms.tsx';

export function AddSourceKindPage({ type }: { type: string }) {
  const texts = useTexts();
  // `type` is any string, so it is checked before the label and the form get it.
  if (!canAddKind(type)) return <SourceNotFound />;
  return (
    <SettingsSubpageScaffold title={sourceKindLabel(texts, type)} backLabel={texts.sourcePages.add}>
      <RaisedFormCard>
        <AddSourceForm kind={type} />
      </RaisedFormCard>
    </SettingsSubpageScaffold>
  );
}
