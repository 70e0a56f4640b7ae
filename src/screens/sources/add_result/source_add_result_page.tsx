/*
 * Shows what became of a source that was just added: a loader while its check and first index run,
 * then a panel with the outcome. The outcome lives in useSourceAddResult; while it is undefined
 * the loader is drawn, so a retry or a correction passes through the same two views as the first
 * attempt. Without args there is no addition to follow, and the page leads to the source's own
 * page instead.
 */
import { useEffect } from 'react';
import { continueOnboardingAfterSources } from '../../../account/onboarding/onboarding_steps.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { useErrorSnackBar } from '../../../orvy_design/pages/use_error_snack_bar.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { LoadingSection } from '../loading_section.tsx';
import type { SourceAddResultArgs } from '../source_add_result_args.ts';
import { useSourceWork } from '../source_state.ts';
import { useActivityIndicatorHold } from '../use_activity_indicator_hold.ts';
import { useSource } from '../use_source.ts';
import { AddResultPanel } from './add_result_panel.tsx';
import { useSourceAddResult } from './use_source_add_result.ts';

export interface SourceAddResultPageProps {
  readonly id: string;
  readonly inOnboarding: boolean;
  readonly args: SourceAddResultArgs | undefined;
}

/** What came of a source that was just added. */
export function SourceAddResultPage({ args, ...props }: SourceAddResultPageProps) {
  return args ? <Result {...props} args={args} /> : <WayToSource id={props.id} />;
}

/** Nothing is known here of a source that wasn't just added. */
function WayToSource({ id }: { id: string }) {
  const router = useRouter();
  // Navigation is a side effect and has to wait for the render to finish. The id is encoded so
  // that a slash or a question mark in it can't change the path.
  useEffect(() => router.go(`/settings/sources/${encodeURIComponent(id)}`), [router, id]);
  return null;
}

function Result({
  id,
  inOnboarding,
  args,
}: SourceAddResultPageProps & { readonly args: SourceAddResultArgs }) {
  const { sourcePages: words } = useTexts();
  const router = useRouter();
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  const { source } = useSource(id);
  // correct takes the promise of a router.push, so the panel stays as it is until that visit ends,
  // and changes only if the source was checked meanwhile.
  const { result, retry, correct } = useSourceAddResult(id, args);
  useActivityIndicatorHold(true);
  const sourceLocation = `/settings/sources/${encodeURIComponent(id)}`;
  const leave = () => {
    // Onboarding picks its own next step, and a failure there shows in the snack bar; elsewhere
    // the way leads home.
    if (inOnboarding) continueOnboardingAfterSources(providers).catch(showErrorSnackBar);
    else router.go('/home');
  };
  return (
    <SettingsSubpageScaffold title={source?.name ?? words.add} backLabel={words.sources}>
      {result ? (
        <AddResultPanel
          result={result}
          onContinue={leave}
          onEdit={() => void correct(router.push(`${sourceLocation}/edit`))}
          onRetry={retry}
          onOpenSource={() => void correct(router.push(sourceLocation))}
          onTryAnother={() => router.go('/settings/sources/add')}
          onOpenSources={() => router.go('/settings/sources')}
        />
      ) : (
        <Progress sourceId={id} />
      )}
    </SettingsSubpageScaffold>
  );
}

function Progress({ sourceId }: { sourceId: string }) {
  const { sourcePages: words, indexing } = useTexts();
  const { progress } = useSourceWork(sourceId);
  // Until there is progress to count, found is undefined and the general text about checking takes
  // its place.
  const found = progress && indexing.indexingProgressText(progress.channels, progress.titles);
  return <LoadingSection title={words.checking} message={found ?? words.checkingDetail} />;
}
