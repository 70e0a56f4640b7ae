/*
 * Looks up a source by its id and shows its edit form, holding on to the first record that
 * arrives. Later changes to the record don't reach the form, as `EditPage` gets the one in
 * `opened`.
 */
import { useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { RaisedFormCard } from '../../../orvy_design/panels/raised_form_card.tsx';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import { SourceNotFound } from '../source_not_found.tsx';
import { useSource } from '../use_source.ts';
import { EditSourceForm } from './edit_source_forms.tsx';

export function EditSourcePage({ id }: { id: string }) {
  const { source, isLoaded } = useSource(id);
  // It stays on the page that it was when that opened: an addon at a new address is another source.
  const [opened, setOpened] = useState<SourceRecord>();
  // React allows setting state while rendering and renders again right away; `!opened` keeps that
  // from repeating.
  if (source && !opened) setOpened(source);
  if (opened) return <EditPage source={opened} />;
  // Draws nothing while loading, so a slow lookup doesn't pass for a missing source.
  return isLoaded && !source ? <SourceNotFound /> : null;
}

function EditPage({ source }: { source: SourceRecord }) {
  const { sourcePages: words } = useTexts();
  return (
    <SettingsSubpageScaffold title={words.editTitle(source.name)} backLabel={source.name}>
      <RaisedFormCard>
        <EditSourceForm source={source} />
      </RaisedFormCard>
    </SettingsSubpageScaffold>
  );
}
