/*
 * Lets a newcomer add a source without a change of route, by swapping between a list of kinds and
 * the form for one of them. The list shows while kind is undefined; choosing a kind brings up its
 * form, which ends through onDone. Back leads from the form to the list, and from the list out
 * through onBack.
 */
import { useState } from 'react';
import { useTexts } from '../../core/texts/use_texts.ts';
import { StepScaffold } from '../../orvy_design/pages/step_scaffold.tsx';
import { useProviders } from '../../platform/providers/react.tsx';
import type { SourceKind } from '../../sources/records/source_kind.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { BackKeyScope } from '../../tv_focus/scope/back_key_scope.tsx';
import { AddSourceForm } from '../sources/forms/add_source_forms.tsx';
import { SourceKindChoice } from '../sources/source_kind_choice.tsx';
import { sourceKindLabel } from '../sources/source_kinds.ts';

interface AddSourceStepProps {
  readonly onDone: () => void;
  readonly onBack: () => void;
}

/** Asks for one source, in place: a newcomer goes on from where they are. */
export function AddSourceStep({ onDone, onBack }: AddSourceStepProps) {
  const texts = useTexts();
  const providers = useProviders();
  const [kind, setKind] = useState<SourceKind>();
  // Outlives kind, which Back clears, so that the list can be told what was chosen last.
  const [lastKind, setLastKind] = useState<SourceKind>();
  const goBack = (): true => {
    if (kind === undefined) onBack();
    else setKind(undefined);
    return true;
  };
  const choose = (chosen: SourceKind): void => {
    setKind(chosen);
    setLastKind(chosen);
  };
  // Whoever has none yet goes on choosing.
  const showSources = (): void => {
    // Read at the moment the import closes. A missing value and an empty list both stop here, as
    // undefined and 0 are falsy; a single source gives 1 and ends the step.
    if (providers.read(sourcesNotifierProvider).value?.length) onDone();
  };
  return (
    <BackKeyScope onBack={goBack}>
      <StepScaffold
        title={kind === undefined ? texts.sourcePages.add : sourceKindLabel(texts, kind)}
        onBack={goBack}
      >
        {kind === undefined ? (
          <SourceKindChoice lastChosen={lastKind} onChosen={choose} onImportClosed={showSources} />
        ) : (
          <AddSourceForm kind={kind} onDone={onDone} />
        )}
      </StepScaffold>
    </BackKeyScope>
  );
}
